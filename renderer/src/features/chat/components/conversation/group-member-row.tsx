/*
 * Renders one group member as a list item with picture, name and admin badge. The stored row is
 * first merged with a resolved name and a looked-up profile into one view item, and what follows
 * reads from that item. A viewer who may manage the group also gets two buttons, which pass the
 * same conversation and user pair to a role mutation or to the removal.
 */
import type { ChatParticipant } from '@shared/chat/records';
import { useTranslation } from 'react-i18next';
import { NamesakeAddress } from '@/components/namesake-address';
import { Avatar } from '@/components/ui/avatar';
import { Badge } from '@/components/ui/badge';
import { GlyphButton } from '@/components/ui/glyph-button';
import { RemoveButton } from '@/components/ui/remove-button';
import { useColleagueNameResolver } from '@/hooks/use-colleague-name';
import { toParticipantItem } from '@/lib/chat/view-models';
import { useLookupStore } from '@/stores/lookup-store';
import {
  useDemoteFromAdmin,
  usePromoteToAdmin,
  useRemoveParticipant,
} from '../../hooks/use-chat-mutations';
import { useUserId } from '../../hooks/use-chat-names';

interface GroupMemberRowProps {
  conversationId: string;
  row: ChatParticipant;
  canManage: boolean;
}

export function GroupMemberRow({ conversationId, row, canManage }: GroupMemberRowProps) {
  const { t } = useTranslation();
  // A row without a user id still makes this call, with an empty id; when no profile is found, the
  // picture is null.
  const profile = useLookupStore((lookup) => lookup.getProfile(row.user_id ?? ''));
  const nameOf = useColleagueNameResolver();
  const { userId, name, avatarUrl, role } = toParticipantItem(
    row,
    nameOf(row.user_id),
    profile?.avatar_url ?? null,
  );
  // Hides both buttons on the viewer's own row, so managers can't demote or remove themselves
  // here.
  const isSelf = useUserId() === userId;
  const isAdmin = role === 'admin';
  // All three hooks run on each render, because the role can change between renders while the
  // order of hooks must not.
  const [promote, demote, remove] = [
    usePromoteToAdmin(),
    useDemoteFromAdmin(),
    useRemoveParticipant(),
  ];
  const roleChange = isAdmin ? demote : promote;
  const member = { conversationId, userId };
  return (
    <li className="flex h-9 items-center gap-2">
      <Avatar src={avatarUrl} name={name} size="sm" fallbackIcon="user" />
      <span title={name} className="flex-1 truncate">
        {name} <NamesakeAddress userId={userId} />
      </span>
      {isAdmin && <Badge>{t('chat.groupInfo.admin')}</Badge>}
      {canManage && !isSelf && (
        <>
          <GlyphButton
            icon={isAdmin ? 'shield' : 'shield-tick'}
            label={t(isAdmin ? 'chat.groupInfo.demote' : 'chat.groupInfo.promote', { name })}
            loading={roleChange.isPending}
            onClick={() => roleChange.mutate(member)}
          />
          <RemoveButton
            icon="user-minus"
            label={t('common.removeNamed', { name })}
            loading={remove.isPending}
            onClick={() => remove.mutate(member)}
          />
        </>
      )}
    </li>
  );
}
