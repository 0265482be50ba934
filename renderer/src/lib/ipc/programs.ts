/*
 * Binds the calls for adopting programs and for editing them in the studio to bridge members by
 * name. No request here has a fallback, so a missing member gives a failure rather than an empty
 * catalog or list. Method names are shorter than the members behind them, and `programs.list` asks
 * for `programAdoptions`.
 */
import { event, request } from './bridge-calls';

export const programs = {
  catalog: request('programCatalog'),
  targets: request('programTargets'),
  calendar: request('programCalendar'),
  list: request('programAdoptions'),
  refresh: request('refreshProgramAdoptions'),
  preview: request('previewProgram'),
  adopt: request('adoptProgram'),
  retry: request('retryProgramAdoption'),
  discard: request('discardProgramAdoption'),
  onChanged: event('onProgramsChanged'),
};

/**
 * `list`, `retry` and `onChanged` exist in both groups but reach different members: a page
 * subscribed to `programs.onChanged` hears nothing of `onProgramStudioChanged`, and has to
 * subscribe here as well.
 */
export const programStudio = {
  list: request('programStudioList'),
  save: request('programStudioSave'),
  publishTemplate: request('programStudioPublishTemplate'),
  archiveTemplate: request('programStudioArchiveTemplate'),
  simulate: request('programStudioSimulate'),
  instances: request('programStudioInstances'),
  assign: request('programStudioAssign'),
  updateInstance: request('programStudioUpdateInstance'),
  previewInstance: request('programStudioPreviewInstance'),
  publishInstance: request('programStudioPublishInstance'),
  decisions: request('programStudioDecisions'),
  reviewDecision: request('programStudioReviewDecision'),
  pending: request('programStudioPending'),
  retry: request('programStudioRetry'),
  drafts: request('programStudioDrafts'),
  saveLocal: request('programStudioSaveLocal'),
  resolveLocalDraft: request('programStudioResolveLocalDraft'),
  localInstanceDraft: request('programStudioLocalInstanceDraft'),
  saveLocalInstance: request('programStudioSaveLocalInstance'),
  onAssigned: event('onProgramAssigned'),
  onChanged: event('onProgramStudioChanged'),
};
