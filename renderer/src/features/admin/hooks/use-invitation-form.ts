/*
 * Keeps the draft of an invitation, tells whether its address already has an account, and sends
 * it. submit reports the outcome to the usage tracking and calls onDone after a success, unless
 * edit ran while the request was under way.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useUsageFlow } from '@/hooks/use-usage-flow';
import { showSuccessToast } from '@/lib/feedback';
import { trackUsage, usageOutcomeOf, yesNo } from '@/lib/usage/reporting';
import { EMPTY_INVITATION, type InvitationDraft, invitationInputOf } from '../lib/invitation-list';
import { useCheckEmailExists, useCreateInvitation } from './use-invitations';

/** The draft of an invitation and its sending. A failure, or typing meanwhile, keeps the form open. */
export function useInvitationForm(onDone: () => void) {
  const { t } = useTranslation();
  const [draft, setDraft] = useState(EMPTY_INVITATION);
  // A ref, because submit must read the current value after its await; state would give it the
  // value of the render it was created in.
  const isEditedSinceSubmit = useRef(false);
  const flow = useUsageFlow('client_invite', draft.role === 'client');
  const create = useCreateInvitation();
  const check = useCheckEmailExists();
  const address = draft.email.trim();
  // An answer counts only for the address it was asked about, so one more typed letter makes this
  // false until the next check.
  const hasAccount = check.variables === address && check.data?.exists === true;

  async function submit(): Promise<void> {
    const input = invitationInputOf(draft);
    const attempt = draft.role === 'client' ? flow() : undefined;
    const report = { role: draft.role, prepared: yesNo(hasAccount) } as const;
    isEditedSinceSubmit.current = false;
    try {
      await create.mutateAsync(input);
    } catch (error) {
      // The cache has shown the failure.
      const outcome = usageOutcomeOf(error);
      trackUsage('client_invite_sent', { ...report, outcome });
      attempt?.fail(outcome);
      return;
    }
    trackUsage('client_invite_sent', { ...report, outcome: 'ok' });
    attempt?.complete();
    showSuccessToast(t('admin.invitations.created', { email: input.invited_email }));
    if (!isEditedSinceSubmit.current) onDone();
  }

  return {
    draft,
    hasAccount,
    busy: create.isPending,
    submit,
    edit(changes: Partial<InvitationDraft>) {
      isEditedSinceSubmit.current = true;
      setDraft((before) => ({ ...before, ...changes }));
    },
    checkAddress() {
      // The address that was asked about last isn't asked about again, so leaving the field
      // unchanged costs no request.
      if (address.includes('@') && address !== check.variables) check.mutate(address);
    },
  };
}
