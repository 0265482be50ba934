/*
 * Keeps the form for adopting an intake submission as a new or an existing client. The shown form
 * is computed on each render from the submission, the link's trainers and the signed-in user, with
 * the user's edits laid on top. submit runs adopt through useAction and leaves either a result or
 * a failure.
 */
import { isText } from '@shared/core/guards';
import type { IntakeAdoptResult, IntakeSubmission } from '@shared/surveys/intake';
import { useState } from 'react';
import { useAction } from '@/hooks/use-action';
import { useHasLeft } from '@/hooks/use-colleague-name';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import { trackUsage } from '@/lib/usage/reporting';
import { useAuthStore } from '@/stores/auth-store';
import {
  type AdoptDefaults,
  deriveAdoptDefaults,
  needsLinkLookup,
  resolveLinkTrainerIds,
  toAdoptRequest,
} from '../lib/adopt-defaults';
import { useAdoptSubmission, useSurveyLinks } from './use-intake';

/** Edits overlay the defaults, so that trainers who are looked up late undo no typing. */
export function useAdoptForm(submission: IntakeSubmission, firstMessage: string) {
  const { userId, role } = useAuthStore();
  const [edits, setEdits] = useState<Partial<AdoptDefaults>>({});
  const [result, setResult] = useState<IntakeAdoptResult>();
  const [failure, setFailure] = useState<unknown>();
  const { run, isBusy } = useAction(setFailure);
  const adoption = useAdoptSubmission();
  // Guards typed text until the adoption has a result; from then on there is nothing left to lose.
  useTypedTextGuard(result ? [] : Object.values(edits).filter(isText), () => setEdits({}), isBusy);
  const looksUp = needsLinkLookup(submission);
  const links = useSurveyLinks(submission.survey_id, { enabled: looksUp });
  const hasLeft = useHasLeft();
  const trainerIds = resolveLinkTrainerIds(submission, links.data) ?? [];
  // Trainers who have left are dropped from the defaults only. While the lookup is running the
  // list is empty.
  const link = { assign_trainer_ids: trainerIds.filter((id) => !hasLeft(id)) };
  const form = {
    ...deriveAdoptDefaults(submission, {
      link,
      actorUserId: userId,
      actorIsTrainer: role === 'trainer',
      firstMessage,
    }),
    ...edits,
  };

  // Clears the failure of the last attempt first. If the request is rejected, the await throws, so
  // neither a result is set nor the usage counted.
  async function adopt(): Promise<void> {
    setFailure(undefined);
    setResult(await adoption.mutateAsync({ id: submission.id, input: toAdoptRequest(form) }));
    trackUsage('intake_adopted', { mode: form.mode === 'new' ? 'create' : 'existing' });
  }

  return {
    form,
    result,
    failure,
    isBusy,
    /** The query of the link's trainers, while they are still unknown. */
    lookup: looksUp && !links.data ? links : null,
    change: (part: Partial<AdoptDefaults>) => setEdits({ ...edits, ...part }),
    submit: () => run(adopt),
  };
}
