import type { EntityId, EntityRow } from '@shared/entity-access';
import { request } from './bridge-calls';
import { entity } from './entity';

/** Groups are mirrored rows; who belongs to them is the server's to decide. */
export const clientGroups = {
  get: (id: EntityId) => entity('clientGroups').get(id),
  create: (group: EntityRow) => entity('clientGroups').create(group),
  update: (id: EntityId, changes: EntityRow) => entity('clientGroups').update(id, changes),
  getAssignment: request('getClientGroupAssignment'),
  /** Without a group the client leaves theirs. */
  assign: request('assignClientGroup'),
  uploadImage: request('uploadClientGroupImage'),
};
