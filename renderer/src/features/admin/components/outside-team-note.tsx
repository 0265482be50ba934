import { useTranslation } from 'react-i18next';
import { useCompanyId } from '@/hooks/use-company-id';
import type { Id } from '@/lib/query/keys/key';
import { useAuthStore } from '@/stores/auth-store';
import { useManagerAssignments } from '../hooks/use-members';

interface OutsideTeamNoteProps {
  /** Of one client, or of several. */
  trainerIds: readonly Id[];
}

/** Tells a manager whose overview would lose these clients, since nobody of theirs coaches them. */
export function OutsideTeamNote({ trainerIds }: OutsideTeamNoteProps) {
  const { t } = useTranslation();
  const managerId = useAuthStore(({ role, userId }) => (role === 'manager' ? userId : undefined));
  const { data: assignments } = useManagerAssignments(useCompanyId());
  const leads = (trainerId: Id) =>
    trainerId === managerId ||
    assignments?.some((each) => each.manager_id === managerId && each.trainer_id === trainerId);
  if (!managerId || !assignments || trainerIds.length === 0 || trainerIds.some(leads)) return null;
  return <p className="mt-2 text-warning-ink">{t('admin.membersPage.outsideTeam')}</p>;
}
