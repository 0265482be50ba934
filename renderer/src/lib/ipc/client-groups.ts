import type { EntityId } from '@shared/bridge/entity-access';
import type { TableRow } from '@shared/sdk/table-row';
import { request } from './bridge-calls';
import { type EntityUpdates, entity } from './entity';

type Group = EntityUpdates<TableRow<'client_groups'>>;

/** Groups are mirrored rows; who belongs to them is the server's to decide. */
export const clientGroups = {
  get: (id: EntityId) => entity('clientGroups').get(id),
  create: (group: Group) => entity('clientGroups').create(group),
  update: (id: EntityId, changes: Group) => entity('clientGroups').update(id, changes),
  getAssignment: request('getClientGroupAssignment'),
  /** Without a group the client leaves theirs. */
  assign: request('assignClientGroup'),
  getSizes: request('getClientGroupSizes'),
  uploadImage: request('uploadClientGroupImage'),
};
