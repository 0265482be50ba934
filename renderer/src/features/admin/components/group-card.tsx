/*
 * Draws one client group as a card with its emblem, facts, description and actions, and unfolds
 * its members on request. The card's own count comes with the group, while the member list is
 * asked for only once the preview is mounted. Both parts check whether the viewer sees all
 * members, so that a partial count or an empty list isn't worded as the whole group.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui/badge';
import { ErrorState } from '@/components/ui/error-state';
import { useColleagueNameResolver } from '@/hooks/use-colleague-name';
import { useClientGroupMembers, useSeesAllMembers } from '../hooks/use-client-groups';
import type { ClientGroup } from '../lib/client-groups';
import {
  type AdminAction,
  AdminActionButton,
  AdminActionGroup,
  sortRows,
  usePersonNameResolver,
} from './admin-kit';
import { GroupEmblem } from './group-emblem';

/**
 * How many members are named before the rest are summed up in a button.
 */
const MEMBERS_NAMED = 8;

interface GroupCardProps {
  /**
   * Delivered with the group, so the card can show a number without loading any members.
   */
  group: ClientGroup & { readonly member_count: number };
  actions: readonly AdminAction[];
}

export function GroupCard({ group, actions }: GroupCardProps) {
  const { t } = useTranslation();
  // Resolves the default trainer, a colleague; the preview uses a different resolver for the
  // clients.
  const nameOf = useColleagueNameResolver();
  const seesAll = useSeesAllMembers();
  const [showsMembers, setShowsMembers] = useState(false);
  const {
    id,
    name,
    abbreviation,
    description,
    color,
    image_url,
    default_trainer_id,
    member_count,
  } = group;
  // A viewer limited to their own clients gets the 'ownMembers' wording for the same number.
  // Without a default trainer the second entry is falsy and is filtered out before joining, so no
  // stray dot is left.
  const facts = [
    t(`admin.clientGroups.card.${seesAll ? 'members' : 'ownMembers'}`, { count: member_count }),
    default_trainer_id && nameOf(default_trainer_id),
  ];
  return (
    <article
      aria-label={name}
      className="flex flex-col gap-3 rounded-card border border-hairline p-4 pb-2"
    >
      <div className="flex items-center gap-3">
        <GroupEmblem imageUrl={image_url} color={color} />
        <div className="min-w-0 flex-1">
          <h2 title={name} className="truncate font-semibold">
            {name}
          </h2>
          <p className="truncate text-2xs text-foreground-muted">
            {facts.filter(Boolean).join(' · ')}
          </p>
        </div>
        {abbreviation && (
          <span className="flex items-center gap-1.5 text-2xs text-foreground-subtle">
            <span className="size-1.5 rounded-[1px]" style={{ background: color }} />
            {abbreviation}
          </span>
        )}
      </div>
      {description && <p className="break-words text-foreground-muted">{description}</p>}
      {showsMembers && <GroupMembersPreview groupId={id} />}
      <div className="-mx-2 mt-auto flex flex-wrap justify-between">
        <AdminActionButton
          action={{
            id: 'members',
            label: t('team.members'),
            icon: showsMembers ? 'chevron-up' : 'chevron-down',
            // Folding unmounts the preview, so it starts again with the short list when reopened.
            onClick: () => setShowsMembers(!showsMembers),
          }}
        />
        <AdminActionGroup actions={actions} />
      </div>
    </article>
  );
}

/**
 * Names a group's members as badges, at first only some of them, with a button that reveals the
 * rest.
 */
function GroupMembersPreview({ groupId }: { groupId: string }) {
  const { t } = useTranslation();
  const nameOf = usePersonNameResolver();
  const seesAll = useSeesAllMembers();
  const [isWhole, setWhole] = useState(false);
  const { data: members, error, refetch } = useClientGroupMembers(groupId);
  // The error takes over only when there is nothing to show. If a later refetch fails, the members
  // already loaded stay visible.
  if (!members && error)
    return <ErrorState variant="compact" error={error} onRetry={() => void refetch()} />;
  // Covers both undefined and an empty list, and the note tells them apart: still loading, no
  // members at all, or none of the viewer's own.
  if (!members?.length) {
    const note = !members ? 'loadingMembers' : seesAll ? 'noMembers' : 'noOwnMembers';
    return <p className="text-foreground-subtle">{t(`admin.clientGroups.card.${note}`)}</p>;
  }
  // Sorted by name before the cut, so the short list holds the first names in order and not
  // whichever ids came first. The members are plain client ids, which is why nameOf alone can
  // serve as the sort value.
  const sorted = sortRows(members, { sortValue: nameOf }, 'asc');
  // With 11 members, 8 are named and the button counts 3; with 8 or fewer the result isn't
  // positive and no button appears. Once the list is whole this is 0, and slicing to undefined
  // keeps all.
  const others = isWhole ? 0 : members.length - MEMBERS_NAMED;
  return (
    <div className="flex flex-wrap gap-1">
      {sorted.slice(0, isWhole ? undefined : MEMBERS_NAMED).map((clientId) => (
        <Badge key={clientId}>{nameOf(clientId)}</Badge>
      ))}
      {others > 0 && (
        <button type="button" onClick={() => setWhole(true)} className="flex rounded-full">
          <Badge variant="secondary" className="hover:bg-surface-2">
            {t('admin.clientGroups.card.more', { count: others })}
          </Badge>
        </button>
      )}
    </div>
  );
}
