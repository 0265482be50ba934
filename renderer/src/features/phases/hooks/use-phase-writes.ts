/** Each write resolves once the lists show it. A failure rejects and is the caller's to show. */

import { useEntityCreate, useEntityDelete, useEntityUpdate } from '@/hooks/use-entity';
import { fileNewTemplate } from '@/lib/library/file-new-template';
import { mergeWithLatest } from '@/lib/query/latest-row';
import { type PhaseFormData, type PhaseRow, phaseColumns, toPhaseForm } from '../lib/phase-records';

const SILENT = { meta: { silent: true } };

export function useCreatePhase() {
  const { mutateAsync } = useEntityCreate('phases', {
    ...SILENT,
    onSuccess: ({ id, is_template }) => void (is_template && fileNewTemplate('phase', id)),
  });
  return {
    createPhase: (form: PhaseFormData, ownerProfileId: string) =>
      mutateAsync({ ...phaseColumns(form), user_id: ownerProfileId }),
  };
}

export function useUpdatePhase() {
  const { mutateAsync } = useEntityUpdate('phases', SILENT);
  return {
    async updatePhase(id: string, form: PhaseFormData, before: PhaseFormData): Promise<void> {
      const edit = await mergeWithLatest(
        'phases',
        id,
        [phaseColumns(form), phaseColumns(before)],
        (row) => phaseColumns(toPhaseForm(row)),
      );
      if (edit) await mutateAsync({ id, ...edit });
    },
  };
}

export const useDeletePhase = () => ({
  deletePhase: useEntityDelete('phases', SILENT).mutateAsync,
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
