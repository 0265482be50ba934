import type { UnknownRecord } from '../../core/guards';
import { request } from '../member';

export interface ClientGroupAssignment {
  readonly client_id: string;
  readonly group: {
    readonly id: string;
    readonly name: string;
    readonly color: string | null;
    readonly abbreviation: string | null;
  } | null;
}

/** Client groups and their pictures. */
export const clientGroupMembers = {
  getClientGroupAssignment: request<[clientId: string], ClientGroupAssignment>(
    'clientGroups:getAssignment',
  ),
  assignClientGroup: request<[clientId: string, groupId: string | null], UnknownRecord>(
    'clientGroups:assign',
  ),
  uploadClientGroupImage: request<
    [groupId: string, filePath: string],
    { readonly image_url: string }
  >('clientGroups:uploadImage'),
};
