/** Each write resolves once the lists show it. A failure rejects and is the caller's to show. */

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
    createPhase: (form: PhaseFormData, ownerProfileId: string) =>
      create({ ...phaseColumns(form), user_id: ownerProfileId }),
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
        (row) => phaseColumns(toPhaseForm(row)),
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
      ),
  };
}
