/*
 * Creates, updates, deletes, copies and publishes surveys through the shared entity writes, and
 * rereads the stored row for callers that need it fresh. Deleting, publishing and copying a survey
 * that isn't archived first flush the builder's pending write. An update refused for lack of
 * access refreshes the local data and surfaces as `SurveyAccessLost`.
 */
import { asRecord } from '@shared/core/guards';
import { useEntityWrites } from '@/hooks/use-entity';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { ipc } from '@/lib/ipc';
import { IpcError } from '@/lib/ipc/ipc-error';
import { fileNewTemplate } from '@/lib/library/file-new-template';
import { queryKeys } from '@/lib/query/keys';
import { readLatestRow } from '@/lib/query/latest-row';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQueryClient } from '@/lib/query/view-query';
import { onOff, trackUsage } from '@/lib/usage/reporting';
import { copyOf, type NewSurvey, newSurveyColumns } from '../lib/survey-columns';
import { type SurveyDetail, type SurveyRow, toSurveyDetail } from '../lib/survey-records';

/**
 * A class of its own, so that the autosave can tell lost access, which ends saving, from a failure
 * that may pass.
 */
export class SurveyAccessLost extends IpcError {
  constructor() {
    super('You no longer have access to edit this survey. Your local data was refreshed.', {
      status: 403,
    });
  }
}

/**
 * Goes by the message text in any letter case. An error without a message reads as 'undefined' and
 * isn't a denial.
 */
const isAccessDenial = (error: unknown) =>
  /row filter check failed|access denied/i.test(String(asRecord(error).message));

const surveyIsGone = () => new IpcError('The survey no longer exists', { status: 404 });

export async function readStoredSurvey(id: string): Promise<SurveyDetail> {
  const row = await readLatestRow('surveys', id);
  if (!row) throw surveyIsGone();
  return toSurveyDetail(row);
}

/** A survey as it is now, with the unsaved edits of its builder. */
export async function readCurrentSurvey(id: string): Promise<SurveyDetail> {
  await flushPendingEditorWrite(id);
  return readStoredSurvey(id);
}

export function useCreateSurvey() {
  // Only a survey without a client contract is filed as a template; for a client's survey `||`
  // stops before that.
  const { create } = useEntityWrites(
    'surveys',
    ({ id, client_contract_id: ofClient }) => ofClient || fileNewTemplate('survey', id),
  );
  return (survey: NewSurvey) => create(newSurveyColumns(survey));
}

export function useUpdateSurvey() {
  const { update } = useEntityWrites('surveys');
  const cache = useQueryClient();
  return async (
    id: string,
    updates: Partial<SurveyRow>,
    lost?: Partial<SurveyRow>,
  ): Promise<SurveyRow> => {
    const row = await update(id, updates, lost).catch(async (error: unknown) => {
      if (!isAccessDenial(error)) throw error;
      // No window may go on showing the row as editable.
      await ipc.sync.rehydrateLocal().catch(() => {});
      // Comes after the rehydration, so that the reads pick up the refreshed data and not the old
      // rows.
      await refreshReads(cache, [queryKeys.surveys.all()]);
      throw new SurveyAccessLost();
    });
    // An update that returns no row is reported as a missing survey, not as a success.
    if (!row) throw surveyIsGone();
    return row;
  };
}

export function useDeleteSurvey() {
  const { remove } = useEntityWrites('surveys');
  return async (id: string) => {
    // An edit that can't be saved must not block deleting.
    await flushPendingEditorWrite(id).catch(() => {});
    await remove(id);
  };
}

export function useDuplicateSurvey() {
  const create = useCreateSurvey();
  return async (listed: SurveyDetail) => {
    // An archived survey is copied as listed, without flush or reread. Any other is reread, so the
    // copy includes edits still pending in the builder.
    const source = listed.status === 'archived' ? listed : await readCurrentSurvey(listed.id);
    return create(copyOf(source, ' (Copy)'));
  };
}

export function usePublishSurvey() {
  const update = useUpdateSurvey();
  return async (id: string, is_active: boolean) => {
    // Unlike in deletion, a failed flush stops this: a survey whose last edit can't be saved is
    // neither published nor taken back to draft.
    await flushPendingEditorWrite(id);
    await update(id, { is_active });
    trackUsage('survey_published', { state: onOff(is_active) });
  };
}
