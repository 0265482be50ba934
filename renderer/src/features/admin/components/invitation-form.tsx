/*
 * Collects one invitation to the company: address, role, supervisor or coaches, and a message. The
 * draft and its submission live in `useInvitationForm`, and each field only hands its own change
 * to `edit`. While an address is typed it is compared with the waiting invitations and, through
 * `SimilarAddresses`, with people whose address resembles it; the check for an existing account is
 * started when the field loses focus. These findings only inform: what enables the submit button
 * is an address that isn't blank and a role the caller offers.
 */
import type { Invitation } from '@shared/bridge/members/invitations';
import { isInvitationWaiting } from '@shared/people/admin-overview';
import { selectSupervisorsForRole } from '@shared/people/supervision';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DuplicateWarning } from '@/components/ui/duplicate-warning';
import { Input } from '@/components/ui/input';
import { Segments } from '@/components/ui/segments';
import { Select } from '@/components/ui/select';
import { Textarea } from '@/components/ui/textarea';
import { useClientDuplicateDetection } from '@/hooks/use-duplicate-detection';
import { EMAIL_PATTERN } from '@/lib/email-address';
import { useCoaches } from '../hooks/use-coaches';
import { useInvitationForm } from '../hooks/use-invitation-form';
import { type InvitedRole, plainAddress } from '../lib/invitation-list';
import { CoachChecklist } from './coach-checklist';
import { InlineForm } from './inline-form';

/**
 * The role decides which field follows it: a client gets a checklist of coaches, any other role a
 * single supervisor. Changing the role clears the supervisor, but sends no change for the ticked
 * coaches.
 */
export function InvitationForm({
  roles,
  invitations,
  onClose,
}: {
  roles: readonly InvitedRole[];
  invitations: readonly Invitation[];
  onClose: () => void;
}) {
  const { t } = useTranslation();
  const { draft, edit, submit, busy, hasAccount, checkAddress } = useInvitationForm(onClose);
  const { coaches, roleRows, optionsOf } = useCoaches();
  // Both addresses go through `plainAddress`, so they are compared in the same form. The time is
  // read on each render, because an invitation can stop waiting while the form is open.
  const isInvited = invitations.some(
    (invitation) =>
      plainAddress(invitation.invited_email) === plainAddress(draft.email) &&
      isInvitationWaiting(invitation, new Date()),
  );
  // The value doubles as the last part of the translation key. A waiting invitation wins over an
  // existing account, and without either the key falls back to `emailHint`, shown without the
  // warning colour.
  const warning = isInvited ? 'isInvited' : hasAccount && 'hasAccount';
  return (
    <InlineForm
      title={t('admin.invitations.invite')}
      draft={draft}
      submitLabel={t('admin.invitations.create')}
      canSubmit={draft.email.trim() !== '' && roles.includes(draft.role)}
      busy={busy}
      onSubmit={submit}
      onCancel={onClose}
    >
      <Input
        type="email"
        pattern={EMAIL_PATTERN}
        label={t('admin.invitations.email')}
        value={draft.email}
        onChange={(event) => edit({ email: event.target.value })}
        onBlur={checkAddress}
        hint={
          <span role="status" className={warning ? 'text-warning-ink' : undefined}>
            {t(`admin.invitations.${warning || 'emailHint'}`)}
          </span>
        }
      />
      <SimilarAddresses email={draft.email} invitedRole={draft.role} />
      <div className="flex flex-col items-start gap-1">
        <span className="font-medium">{t('admin.common.role')}</span>
        <Segments
          aria-label={t('admin.common.role')}
          value={draft.role}
          // Who may supervise depends on the role.
          onChange={(role) => edit({ role, supervisorId: '' })}
          options={roles.map((value) => ({ value, label: t(`enums.actorRole.${value}`) }))}
        />
      </div>
      {draft.role === 'client' ? (
        <CoachChecklist value={draft.trainerIds} onChange={(trainerIds) => edit({ trainerIds })} />
      ) : (
        <Select
          label={t('admin.membersPage.supervisor')}
          value={draft.supervisorId}
          hint={
            draft.role === 'trainer' && !draft.supervisorId
              ? t('admin.membersPage.noSupervisorHint')
              : undefined
          }
          onChange={(event) => edit({ supervisorId: event.target.value })}
          options={[
            { value: '', label: t('admin.membersPage.noSupervisor') },
            ...optionsOf(selectSupervisorsForRole(coaches, roleRows, [draft.role])),
          ]}
        />
      )}
      <Textarea
        label={t('admin.invitations.message')}
        value={draft.message}
        onChange={(event) => edit({ message: event.target.value })}
      />
    </InlineForm>
  );
}

/** A typo in an address is the usual way in which one person becomes two clients. */
function SimilarAddresses({ email, invitedRole }: { email: string; invitedRole: InvitedRole }) {
  const { t } = useTranslation();
  const result = useClientDuplicateDetection('', email);
  // Holds the address instead of a flag: after a dismissal, editing the address lets the warning
  // appear again.
  const [dismissedFor, setDismissedFor] = useState<string>();
  // One exact match silences the whole warning, even if other matches are merely similar: the
  // address is then known, not mistyped.
  const isSame = result.matches.some(
    ({ entity }) => plainAddress(entity.email) === plainAddress(email),
  );
  if (!result.hasPotentialDuplicates || isSame || dismissedFor === email) return null;
  return (
    <DuplicateWarning
      result={result}
      entityLabel={t(invitedRole === 'client' ? 'nav.clients' : 'team.members')}
      onDismiss={() => setDismissedFor(email)}
    />
  );
}
