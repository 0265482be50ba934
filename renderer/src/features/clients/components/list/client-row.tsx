/*
 * Draws one client of the list as a button that opens the client's tab, with a checkbox laid over
 * the avatar for selecting. Names, trainers and standing are worked out first and shown as a name,
 * an optional line about covering and an optional line of facts. The selection and the tab stop
 * belong to the list, which passes them in; the row itself only remembers whether the pointer has
 * entered it. The checkbox stands beside the button, not inside it, so ticking it does not open
 * the tab.
 */
import { clientNameOf } from '@shared/people/display-name';
import { joinFacts } from '@shared/text/join-facts';
import type { TFunction } from 'i18next';
import { memo, useState } from 'react';
import { NamesakeAddress } from '@/components/namesake-address';
import { Avatar } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import type { ClientListItem, ClientTrainer } from '@/hooks/use-clients';
import type { PersonNameResolver } from '@/hooks/use-person-name-resolver';
import { clientTab } from '@/lib/tabs/tab-requests';
import { useAuthStore } from '@/stores/auth-store';
import { openTab } from '@/stores/layout-store';
import { otherTrainerChips } from '../../lib/roster';

interface ClientRowProps {
  /** The list's: `useTranslation` in every row is the costliest call of a page turn. */
  t: TFunction;
  /**
   * Has to keep its identity between renders of the list, as do `t` and `onToggle`: memo compares
   * props shallowly, and a new function would render every row again.
   */
  nameOf: PersonNameResolver;
  client: ClientListItem;
  isCurrent: boolean;
  isSelected: boolean;
  /**
   * True for the row that Tab can reach; the others get a tabIndex of -1 and can be focused only
   * by script or pointer.
   */
  isTabStop: boolean;
  onToggle: (clientIds: readonly string[]) => void;
}

/**
 * Hides the avatar with `invisible`, which keeps its space, so the name does not shift when the
 * checkbox appears. The three conditions match those that make the checkbox opaque below.
 */
const UNDER_CHECKBOX =
  'group-hover:invisible group-has-checked:invisible group-has-[input:focus-visible]:invisible';

/** The checkbox takes the avatar's place under the pointer, in focus, and while it is ticked. */
export const ClientRow = memo(function ClientRow({
  t,
  nameOf,
  client,
  isCurrent,
  isSelected,
  isTabStop,
  onToggle,
}: ClientRowProps) {
  const userId = useAuthStore((state) => state.userId);
  const name = clientNameOf(client) || t('common.unknownPerson');
  // The client carries the names of those being substituted for, not their ids, so the match is by
  // name. Without such a list the result is undefined, and nobody counts as absent.
  const isAbsent = ({ name }: ClientTrainer) => client.substitutingForNames?.includes(name);
  const covering = client.trainers.filter(isAbsent).map(({ id }) => nameOf(id));
  // Absent trainers are taken out first, as the line about covering names them already and they
  // would otherwise appear twice.
  const { all, shown, overflow } = otherTrainerChips(
    client.trainers.filter((trainer) => !isAbsent(trainer)),
    userId,
  );
  // Without a standing nothing is shown; any value other than 'former' gets the label for pending.
  const standing =
    client.standing &&
    t(client.standing === 'former' ? 'common.formerClient' : 'contracts.status.pending');
  // A former client with two shown trainers and an overflow of 3 gives the standing, both names
  // and "+3". The comparison keeps a "+0" from appearing when nobody is left over.
  const facts = joinFacts(
    standing,
    ...shown.map(({ id }) => nameOf(id)),
    overflow > 0 && `+${overflow}`,
  );
  // Fifty invisible checkboxes would take as long to lay out as the rest of the page of rows.
  const [wasPointedAt, setPointedAt] = useState(false);
  // Once the pointer has been over the row its checkbox stays mounted. The tab stop and selected
  // rows need theirs without a pointer, for the keyboard and to show the tick.
  const hasCheckbox = wasPointedAt || isTabStop || isSelected;
  const tabIndex = isTabStop ? 0 : -1;
  return (
    <li
      className="group relative [contain-intrinsic-height:auto_48px] [content-visibility:auto]"
      onPointerEnter={() => setPointedAt(true)}
    >
      <button
        type="button"
        data-row={client.id}
        tabIndex={tabIndex}
        aria-current={isCurrent || undefined}
        onClick={() => openTab(clientTab(client.id, name))}
        className="flex w-full gap-2 rounded-control px-2 py-1.5 text-left -outline-offset-2 group-hover:bg-surface-2 aria-[current]:bg-surface-2"
      >
        <Avatar
          src={client.avatarUrl}
          name={name}
          size="xs"
          className={hasCheckbox ? UNDER_CHECKBOX : undefined}
        />
        <span className="min-w-0 flex-1 *:block *:truncate">
          <span title={name} className={isCurrent ? 'font-medium leading-6' : 'leading-6'}>
            {name}
          </span>
          <NamesakeAddress userId={client.id} />
          {covering.length > 0 && (
            <span className="text-2xs text-info-ink">
              {t('clients.list.covering', { names: covering.join(', ') })}
            </span>
          )}
          {facts && (
            <span
              title={all.map(({ id }) => nameOf(id)).join(', ')}
              className="text-2xs text-foreground-subtle"
            >
              {facts}
            </span>
          )}
        </span>
        {client.groupAbbreviation && (
          <span
            title={t('clients.list.inGroup', {
              name: client.groupName ?? client.groupAbbreviation,
            })}
            className="flex h-6 items-center gap-1.5 text-2xs text-foreground-subtle"
          >
            <span className="size-1.5 rounded-[1px]" style={{ background: client.groupColor }} />
            {client.groupAbbreviation}
          </span>
        )}
      </button>
      {hasCheckbox && (
        <Checkbox
          aria-label={t('clients.list.selectClient', { name })}
          tabIndex={tabIndex}
          checked={isSelected}
          onChange={() => onToggle([client.id])}
          className="absolute top-1.5 left-2 p-1 opacity-0 group-hover:opacity-100 has-checked:opacity-100 has-focus-visible:opacity-100"
        />
      )}
    </li>
  );
});
