import { request } from '../member';

/** Public intake links and their submissions. */
export const intakeMembers = {
  intakeListLinks: request<[surveyId?: string], readonly unknown[]>('intake:links:list'),
  intakeCreateLink: request<[input: unknown], unknown>('intake:links:create'),
  intakeUpdateLink: request<[linkId: string, changes: unknown], unknown>('intake:links:update'),
  intakeDeleteLink: request<[linkId: string]>('intake:links:delete'),
  intakeLinkQr: request<[linkId: string, size?: number], { readonly dataUrl: string }>(
    'intake:links:qr',
  ),
  intakeSaveLinkQr: request<[linkId: string, fileName: string, size?: number], boolean>(
    'intake:links:saveQr',
  ),
  intakeListSubmissions: request<[query?: unknown], unknown>('intake:submissions:list'),
  intakeGetSubmission: request<[submissionId: string], unknown>('intake:submissions:get'),
  intakeAdoptSubmission: request<[submissionId: string, input: unknown], unknown>(
    'intake:submissions:adopt',
  ),
  intakeRejectSubmission: request<[submissionId: string], unknown>('intake:submissions:reject'),
  intakeUnreadCount: request<[], { readonly count: number }>('intake:submissions:unreadCount'),
  intakeGetSettings: request<[], unknown>('intake:settings:get'),
  intakeUpdateSettings: request<[changes: unknown], unknown>('intake:settings:update'),
};
