import type { UnknownRecord } from '../../core/guards';
import type {
  StudioChangePreview,
  StudioCommand,
  StudioDecision,
  StudioInput,
  StudioInstanceRecord,
  StudioLocalDraft,
  StudioLocalIdentity,
  StudioLocalInstanceDraft,
  StudioScope,
  StudioTemplateRecord,
} from '../../programs/studio-protocol';
import type { StudioSource } from '../../programs/studio-source';
import { event, request } from '../member';

export type { StudioScope };

export interface AssignedLater {
  readonly clientId: string;
  readonly contractId: string;
  readonly instanceId: string;
  readonly name: string;
}

type Template = { readonly template: StudioTemplateRecord };
type Instance = { readonly instance: StudioInstanceRecord };

const inLibrary = <Args extends readonly unknown[], Data = void>(operation: string) =>
  request<[scope: StudioScope, ...Args], Data>(`program-studio:${operation}`);

/** The contract is null in the personal scope. */
const inContract = <Args extends readonly unknown[], Data = void>(operation: string) =>
  inLibrary<[contractId: string | null, ...Args], Data>(operation);

/**
 * The studio in which trainers write their own programs. A write that fails for a transient reason
 * stays queued and is listed by `programStudioPending`. A stale revision fails with status 409 and
 * the server's `template` or `instance` in `details`.
 */
export const programStudioMembers = {
  programStudioList: inLibrary<[], readonly StudioTemplateRecord[]>('list'),
  programStudioSave: inLibrary<[input: StudioInput<'save'>], Template>('save'),
  programStudioPublishTemplate: inLibrary<[input: StudioInput<'templateAction'>], Template>(
    'publishTemplate',
  ),
  programStudioArchiveTemplate: inLibrary<[input: StudioInput<'templateAction'>], Template>(
    'archiveTemplate',
  ),
  programStudioSimulate: inLibrary<
    [input: StudioInput<'simulate'>],
    { readonly snapshot: UnknownRecord }
  >('simulate'),

  programStudioInstances: inContract<[], { readonly instances: readonly StudioInstanceRecord[] }>(
    'instances',
  ),
  programStudioAssign: inContract<[input: StudioInput<'assign'>], Instance>('assign'),
  programStudioUpdateInstance: inContract<[input: StudioInput<'updateInstance'>], Instance>(
    'updateInstance',
  ),
  programStudioPreviewInstance: inContract<
    [input: StudioInput<'previewInstance'>],
    StudioChangePreview
  >('previewInstance'),
  programStudioPublishInstance: inContract<[input: StudioInput<'publishInstance'>], Instance>(
    'publishInstance',
  ),
  programStudioDecisions: inContract<[instanceId: string], readonly StudioDecision[]>('decisions'),
  programStudioReviewDecision: inContract<[input: StudioInput<'reviewDecision'>], Instance>(
    'reviewDecision',
  ),

  programStudioPending: inLibrary<[], readonly StudioCommand[]>('pending'),
  programStudioRetry: inLibrary<[operationId: string]>('retry'),
  /** A program that was assigned without a connection has become a draft, which is to be published. */
  onProgramAssigned: event<AssignedLater>('sync:program-studio:assigned'),
  /** After each attempt to write; with `drafts`, after an edit that only this device has. */
  onProgramStudioChanged: event<'drafts' | undefined>('sync:program-studio:changed'),

  programStudioDrafts: inLibrary<[], readonly StudioLocalDraft[]>('drafts'),
  programStudioSaveLocal:
    inLibrary<[draft: StudioInput<'saveLocal'>, localIdentity: StudioLocalIdentity]>('saveLocal'),
  /** Replaces a conflicting draft by its copy under a new id. */
  programStudioResolveLocalDraft:
    inLibrary<[sourceId: string, backup: StudioSource, localIdentity: StudioLocalIdentity]>(
      'resolveLocalDraft',
    ),
  programStudioLocalInstanceDraft: inContract<
    [instanceId: string],
    StudioLocalInstanceDraft | null
  >('localInstanceDraft'),
  programStudioSaveLocalInstance:
    inContract<[draft: StudioInput<'saveLocalInstance'>, localIdentity: StudioLocalIdentity]>(
      'saveLocalInstance',
    ),
};
