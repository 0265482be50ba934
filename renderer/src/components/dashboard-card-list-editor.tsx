/*
 * Edits the order of dashboard cards and whether each is visible or locked. The editor keeps no
 * list of its own: a drag or a switch builds a new list and hands it to onChange, and the change
 * shows once the parent passes it back. One pinned card is exempt from all of this.
 */
import { arrayMove } from '@dnd-kit/sortable';
import type { DashboardCardSlot } from '@shared/clients/dashboard-cards';
import { useTranslation } from 'react-i18next';
import { SortableList, useSortableRow } from '@/components/ui/sortable-list';
import { cn } from '@/lib/cn';
import { dashboardCardLabelKey, PINNED_DASHBOARD_CARD_ID } from '@/lib/dashboard-cards';
import { Badge, Switch, UIcon } from './ui';

interface DashboardCardListEditorProps {
  /** As `foldPresetOntoCatalog` returns them. */
  cards: readonly DashboardCardSlot[];
  onChange: (cards: readonly DashboardCardSlot[]) => void;
}

/** Orders, hides and locks the cards of a client's home screen, for one client or as a template. */
export function DashboardCardListEditor({ cards, onChange }: DashboardCardListEditorProps) {
  const ids = cards.map(({ id }) => id);
  function move(movedId: string, targetId: string): void {
    const [from, to] = [ids.indexOf(movedId), ids.indexOf(targetId)];
    // Index 0 is the pinned place and -1 an unknown id, and both are ignored. So a drag from 3 to
    // 1 goes through, but one from 3 to 0 changes nothing. This relies on the pinned card being
    // first in the list.
    if (from > 0 && to > 0) onChange(arrayMove([...cards], from, to));
  }
  // Swaps one slot by its id and leaves the order as it is.
  const replace = (next: DashboardCardSlot) =>
    onChange(cards.map((slot) => (slot.id === next.id ? next : slot)));
  return (
    <SortableList ids={ids} onMove={move}>
      <ul>
        {cards.map((slot) => (
          <DashboardCardRow key={slot.id} slot={slot} onChange={replace} />
        ))}
      </ul>
    </SortableList>
  );
}

function DashboardCardRow({
  slot,
  onChange,
}: {
  slot: DashboardCardSlot;
  onChange: (slot: DashboardCardSlot) => void;
}) {
  const { t } = useTranslation();
  // A card without a translation appears under its id.
  const label = t(dashboardCardLabelKey(slot.id), { defaultValue: slot.id });
  const isPinned = slot.id === PINNED_DASHBOARD_CARD_ID;
  // The pinned row can neither be dragged nor serve as a target. It also has no handle, and its
  // switches are disabled.
  const { rowProps, handleProps, isDragging } = useSortableRow({
    id: slot.id,
    disabled: { draggable: isPinned, droppable: isPinned },
  });
  // Builds either switch. The change goes up as a copy of the slot with just that field replaced,
  // so the other one keeps its state.
  const toggle = (field: 'visible' | 'locked', nameKey: 'toggleVisible' | 'toggleLocked') => (
    <span className="ml-4 flex items-center gap-2 text-2xs text-foreground-muted">
      {t(`clients.dashboardSettings.${field}`)}
      <Switch
        aria-label={t(`clients.dashboardSettings.${nameKey}`, { label })}
        checked={slot[field]}
        disabled={isPinned}
        onCheckedChange={(checked) => onChange({ ...slot, [field]: checked })}
      />
    </span>
  );
  return (
    <li
      {...rowProps}
      className={cn(
        'flex h-9 items-center gap-2 border-hairline border-b',
        isDragging && 'opacity-50',
      )}
    >
      {isPinned ? (
        <UIcon name="lock" size={14} className="w-6 text-center text-foreground-subtle" />
      ) : (
        <button
          {...handleProps}
          type="button"
          title={t('clients.dashboardSettings.dragToReorder')}
          aria-label={t('clients.dashboardSettings.dragHandle', { label })}
          className="grid size-6 cursor-grab place-items-center rounded-inner text-foreground-muted"
        >
          <UIcon name="grip" size={14} />
        </button>
      )}
      <span className="flex min-w-0 flex-1 items-center gap-2 font-medium">
        {label}
        {isPinned && <Badge variant="muted">{t('clients.dashboardSettings.alwaysFirst')}</Badge>}
      </span>
      {toggle('visible', 'toggleVisible')}
      {toggle('locked', 'toggleLocked')}
    </li>
  );
}
