/*
 * Draws the rows of the member list: `InvitedRow` for someone who is yet to join, `MemberRow` for
 * a member under the heading of one role. A member's row shows their other roles, their clients or
 * trainers, a supervisor where the roles allow one, and the actions from `useMemberActions`.
 * Someone with several roles can thus look different under each heading, because `listedAs`
 * decides which badges and actions appear.
 */
import type { Invitation } from '@shared/bridge/members/invitations';
import { canCoach } from '@shared/people/coaching-roles';
import { canBeSupervised } from '@shared/people/supervision';
import { memo, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Avatar } from '@/components/ui/avatar';
import { Badge, CutBadge } from '@/components/ui/badge';
import { useColleagueNameResolver } from '@/hooks/use-colleague-name';
import { enumLabel } from '@/lib/enum-label';
import { formatDate } from '@/lib/format';
import { useAuthStore } from '@/stores/auth-store';
import type { Coaches } from '../hooks/use-coaches';
import { useMemberActions } from '../hooks/use-member-actions';
import type { Member } from '../lib/member-list';
import { AdminActionGroup, StatusChip, usePersonNameResolver } from './admin-kit';
import { SupervisorSelect } from './supervisor-select';

/**
 * Shared by both kinds of row so that their columns line up. A narrow container gets two columns,
 * and the four cells of a member wrap onto two lines; a wide one shows them side by side.
 */
const ROW =
  'grid min-h-13 grid-cols-[minmax(0,1fr)_minmax(0,1fr)] items-center gap-x-4 gap-y-1 border-hairline border-b py-1 @4xl:grid-cols-[minmax(0,4fr)_minmax(0,5fr)_190px_270px]';
/**
 * With 40 clients, one is named, the next badge counts the other 39, and its tooltip lists the
 * first 30 of those.
 */
const CLIENTS_NAMED = 1;
const CLIENTS_IN_TOOLTIP = 30;

/**
 * Long texts are cut, with the full text in the tooltip. `min-w-0` is needed for that: without it
 * a flex child doesn't shrink below its content.
 */
const Who = ({ avatar, name, detail }: { avatar: ReactNode; name: string; detail: string }) => (
  <div className="flex items-center gap-3">
    {avatar}
    <div className="min-w-0">
      <div title={name} className="truncate font-medium">
        {name}
      </div>
      <div title={detail} className="truncate text-2xs text-foreground-muted">
        {detail}
      </div>
    </div>
  </div>
);

/**
 * The status is fixed to pending and not read from the invitation, so the caller must pass only
 * those that still wait. Fills two of the four columns, as there is nobody to supervise or act on
 * yet.
 */
export function InvitedRow({ invitation }: { invitation: Invitation }) {
  const { t } = useTranslation();
  const { invited_email, created_at, numeric_code } = invitation;
  return (
    <li className={ROW}>
      <Who
        avatar={<Avatar size="sm" fallbackIcon="megaphone" />}
        name={invited_email ?? ''}
        detail={t('admin.membersPage.invitedOn', { date: formatDate(created_at) })}
      />
      <div className="flex items-center gap-3 text-foreground-muted">
        <StatusChip status="pending" label={t('admin.membersPage.invited')} />
        {numeric_code && (
          <span className="figures select-text">
            {t('admin.membersPage.code', { code: numeric_code })}
          </span>
        )}
      </div>
    </li>
  );
}

interface MemberRowProps {
  member: Member;
  coaches: Coaches;
  /** The role under whose heading the row appears. */
  listedAs: string;
  /**
   * Must stay the same function between renders, like `member` and `coaches`: a new one makes
   * every memoized row render again.
   */
  onChangeRole: (member: Member) => void;
}

/** Memoized: the list renders again when the server's invitations join it. */
export const MemberRow = memo(function MemberRow({
  member,
  coaches,
  listedAs,
  onChangeRole,
}: MemberRowProps) {
  const { t } = useTranslation();
  const { id, profile, roles } = member;
  const name = member.name || t('common.unknownPerson');
  const actions = useMemberActions(member, listedAs, onChangeRole);
  // A trainer's mirror holds only their own contracts: of the others it can't tell who has none.
  const isCoachingKnown = useAuthStore(
    ({ role, userId }) => role !== 'trainer' || userId === id || member.trainerIds.length > 0,
  );
  // The role of the heading gets no badge, since the heading already says it. If the coaching
  // isn't known, both kinds of coaching badge are left out, so no warning rests on missing
  // contracts.
  return (
    <li className={ROW}>
      <Who
        avatar={<Avatar size="sm" src={profile.avatar_url ?? null} name={name} />}
        name={name}
        detail={profile.email ?? ''}
      />
      <div className="flex flex-wrap items-center gap-1">
        {roles
          .filter((role) => role !== listedAs)
          .map((role) => (
            <Badge key={role} variant="secondary">
              {enumLabel(t, 'actorRole', role)}
            </Badge>
          ))}
        {isCoachingKnown && canCoach(listedAs) && <ClientBadges member={member} />}
        {isCoachingKnown && listedAs === 'client' && <TrainerBadges member={member} />}
      </div>
      <div className="min-w-0 @max-4xl:pl-10 text-foreground-muted">
        {canBeSupervised(roles) && <SupervisorSelect staffId={id} coaches={coaches} />}
      </div>
      <div className="-mr-2">
        <AdminActionGroup actions={actions} />
      </div>
    </li>
  );
});

/**
 * Only someone with the trainer role is warned about having no clients; others who may coach
 * simply show no badge.
 */
function ClientBadges({ member: { roles, clientIds } }: { member: Member }) {
  const { t } = useTranslation();
  const nameOf = usePersonNameResolver();
  if (roles.includes('trainer') && clientIds.length === 0)
    return <Badge variant="warning">{t('admin.membersPage.noClients')}</Badge>;
  // Empty if there is just one client, and then the counting badge is left out.
  const others = clientIds.slice(CLIENTS_NAMED);
  return (
    <>
      {clientIds.slice(0, CLIENTS_NAMED).map((id) => (
        <CutBadge key={id} text={nameOf(id)} />
      ))}
      {others.length > 0 && (
        <span title={others.slice(0, CLIENTS_IN_TOOLTIP).map(nameOf).join(', ')} className="flex">
          <Badge>{t('admin.membersPage.moreClients', { count: others.length })}</Badge>
        </span>
      )}
    </>
  );
}

/**
 * The warning depends on `lacksTrainer`, not on an empty list: a client can have no trainer and no
 * warning, and then nothing is shown.
 */
function TrainerBadges({ member: { trainerIds, lacksTrainer } }: { member: Member }) {
  const { t } = useTranslation();
  // Resolves colleagues rather than people in general: it also marks a trainer who has left the
  // team.
  const nameOf = useColleagueNameResolver();
  if (lacksTrainer) return <Badge variant="warning">{t('admin.contractsList.noTrainer')}</Badge>;
  return trainerIds.map((id) => <CutBadge key={id} text={nameOf(id)} />);
}
