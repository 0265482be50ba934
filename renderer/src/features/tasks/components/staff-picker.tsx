/*
 * Draws a searchable list of staff in which a click on a person adds or removes them. The chosen
 * ids belong to the caller: the picker keeps the search text and the starting choice, and hands
 * each new selection to onChange as a whole list. The row's pressed state and check mark are then
 * read back from value, so a caller that ignores onChange sees nothing change.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Avatar, SearchInput, UIcon } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { cn } from '@/lib/cn';
import { toggled } from '@/lib/toggled';
import { useStaffRoster } from '../hooks/use-staff-roster';
import { filterStaffRoster } from '../lib/staff-roster';

interface StaffPickerProps {
  value: readonly string[];
  onChange: (ids: string[]) => void;
  single?: boolean;
  /**
   * These people are left out of the list even if they are also in value.
   */
  excludeIds?: readonly string[];
  maxHeight?: number;
  className?: string;
}

export function StaffPicker({
  value,
  onChange,
  single = false,
  excludeIds = [],
  maxHeight = 200,
  className,
}: StaffPickerProps) {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  // The chosen ids go in as well, so that someone who has left the team can still be listed and
  // deselected.
  const roster = useStaffRoster(value);
  // Those chosen at the start stand first, so that they are in view. Later choices move nobody.
  const [first] = useState(value);
  // The sort is stable, so the order from the filter holds within both groups. If only a is in
  // first, the result is 0 - 1 = -1 and a goes ahead.
  const offered = filterStaffRoster(roster, search)
    .filter(({ id }) => !excludeIds.includes(id))
    .toSorted((a, b) => Number(first.includes(b.id)) - Number(first.includes(a.id)));
  // In single mode the list is cut down to the clicked id before toggling. With ['a'] chosen, a
  // click on 'b' starts from [], so 'a' drops out.
  const toggle = (id: string) =>
    onChange(toggled(single ? value.filter((chosen) => chosen === id) : value, id));
  return (
    <div className={cn('flex flex-col gap-2', className)}>
      <SearchInput
        value={search}
        onChange={setSearch}
        placeholder={t('tasks.staffPicker.search')}
      />
      <div className="overflow-y-auto" style={{ maxHeight }}>
        {roster.length === 0 && <LoadingState />}
        {roster.length > 0 && offered.length === 0 && (
          <p className="p-2 text-foreground-muted">{t('tasks.staffPicker.noMatches')}</p>
        )}
        {offered.map(({ id, displayName, email, avatarUrl, roles }) => (
          <button
            key={id}
            type="button"
            aria-pressed={value.includes(id)}
            onClick={() => toggle(id)}
            className="flex h-11 w-full items-center gap-2 rounded-control px-2 text-left -outline-offset-2 hover:bg-surface-2 aria-pressed:bg-surface-2"
          >
            <Avatar src={avatarUrl} name={displayName} size="sm" />
            <span className="min-w-0 flex-1">
              <span className="block truncate" title={displayName}>
                {displayName}
              </span>
              <span className="block truncate text-2xs text-foreground-muted">
                {roles.map((role) => t(`tasks.roles.${role}`)).join(', ') ||
                  t('tasks.staffPicker.left')}
                {email && ` · ${email}`}
              </span>
            </span>
            {value.includes(id) && <UIcon name="checkmark" size={14} />}
          </button>
        ))}
      </div>
    </div>
  );
}
