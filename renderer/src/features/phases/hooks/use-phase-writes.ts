/** Each write resolves once the lists show it. A failure rejects and is the caller's to show. */

import { jsonRecord } from '@shared/core/json-column';
import { useEntityWrites } from '@/hooks/use-entity';
import { fileNewTemplate } from '@/lib/library/file-new-template';
import { writeEdit } from '@/lib/query/latest-row';
import { type PhaseFormData, type PhaseRow, phaseColumns, toPhaseForm } from '../lib/phase-records';

export function useCreatePhase() {
  const { create } = useEntityWrites(
    'phases',
    ({ id, is_template }) => is_template && fileNewTemplate('phase', id),
  );
  return {
    createPhase: (form: PhaseFormData, ownerProfileId: string, besides: Partial<PhaseRow> = {}) =>
      create({ ...phaseColumns(form), ...besides, user_id: ownerProfileId }),
  };
}

export function useUpdatePhase() {
  const { update } = useEntityWrites('phases');
  return {
    /** Returns false if a colleague's words stand where others were wanted here. */
    updatePhase: (id: string, form: PhaseFormData, before: PhaseFormData): Promise<boolean> =>
      writeEdit(
        'phases',
        id,
        [phaseColumns(form), phaseColumns(before)],
        (row) => {
          const columns = phaseColumns(toPhaseForm(row));
          // The form leaves out the outcomes that aren't numbers.
          const outcomes = {
            ...jsonRecord(row.target_outcomes),
            ...jsonRecord(columns.target_outcomes),
          };
          return { ...columns, target_outcomes: outcomes };
        },
        update,
      ),
  };
}

export const useDeletePhase = () => ({
  deletePhase: useEntityWrites('phases').remove,
});

export function useApplyPhaseTemplate() {
  const { createPhase } = useCreatePhase();
  return {
    applyTemplate: (
      template: PhaseRow,
      ownerProfileId: string,
      startDate: string,
      endDate: string | null,
    ) =>
      createPhase(
        { ...toPhaseForm(template), startDate, endDate, isTemplate: false },
        ownerProfileId,
        { target_outcomes: jsonRecord(template.target_outcomes) },
      ),
  };
}
