import { request } from '../member';

/** Client groups and their pictures. */
export const clientGroupMembers = {
  getClientGroupAssignment: request<[clientId: string], unknown>('clientGroups:getAssignment'),
  assignClientGroup: request<[clientId: string, groupId: string | null], unknown>(
    'clientGroups:assign',
  ),
  uploadClientGroupImage: request<[groupId: string, filePath: string], unknown>(
    'clientGroups:uploadImage',
  ),
};
