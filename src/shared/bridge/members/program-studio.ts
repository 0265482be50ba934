import { event, request } from '../member';

export type StudioScope = 'company' | 'personal';

type ContractId = string | null;

/** The studio in which trainers write their own programs. */
export const programStudioMembers = {
  programStudioList: request<[scope: StudioScope], unknown>('program-studio:list'),
  programStudioDrafts: request<[scope: StudioScope], unknown>('program-studio:drafts'),
  programStudioPending: request<[scope: StudioScope], unknown>('program-studio:pending'),
  programStudioInstances: request<[scope: StudioScope, contractId: ContractId], unknown>(
    'program-studio:instances',
  ),
  programStudioDecisions: request<
    [scope: StudioScope, contractId: ContractId, instanceId: string],
    unknown
  >('program-studio:decisions'),
  programStudioLocalInstanceDraft: request<
    [scope: StudioScope, contractId: ContractId, instanceId: string],
    unknown
  >('program-studio:localInstanceDraft'),
  programStudioResolveLocalDraft: request<
    [scope: StudioScope, sourceId: string, backup: unknown, localIdentity: unknown],
    unknown
  >('program-studio:resolveLocalDraft'),
  programStudioSave: request<unknown[], unknown>('program-studio:save'),
  programStudioSaveLocal: request<unknown[], unknown>('program-studio:saveLocal'),
  programStudioPublishTemplate: request<unknown[], unknown>('program-studio:publishTemplate'),
  programStudioArchiveTemplate: request<unknown[], unknown>('program-studio:archiveTemplate'),
  programStudioSimulate: request<unknown[], unknown>('program-studio:simulate'),
  programStudioAssign: request<unknown[], unknown>('program-studio:assign'),
  programStudioSaveLocalInstance: request<unknown[], unknown>('program-studio:saveLocalInstance'),
  programStudioUpdateInstance: request<unknown[], unknown>('program-studio:updateInstance'),
  programStudioPreviewInstance: request<unknown[], unknown>('program-studio:previewInstance'),
  programStudioPublishInstance: request<unknown[], unknown>('program-studio:publishInstance'),
  programStudioReviewDecision: request<unknown[], unknown>('program-studio:reviewDecision'),
  programStudioRetry: request<unknown[], unknown>('program-studio:retry'),
  onProgramStudioChanged: event('sync:program-studio:changed'),
};
