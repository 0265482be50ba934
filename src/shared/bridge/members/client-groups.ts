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

export interface ClientGroupChange {
  /** Null once the client has left their group. */
  readonly group_id: string | null;
}

export const clientGroupMembers = {
  getClientGroupAssignment: request<[clientId: string], ClientGroupAssignment>(
    'clientGroups:getAssignment',
  ),
  assignClientGroup: request<[clientId: string, groupId: string | null], ClientGroupChange>(
    'clientGroups:assign',
  ),
  /** The number of members of each group that has any. */
  getClientGroupSizes: request<[], Readonly<Record<string, number>>>('clientGroups:getSizes'),
  uploadClientGroupImage: request<
    [groupId: string, filePath: string],
    { readonly image_url: string }
  >('clientGroups:uploadImage'),
};
