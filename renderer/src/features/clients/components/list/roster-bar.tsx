/*
 * Shows the bar of the client list with a checkbox for the whole page and a switch for "only
 * mine". It keeps no state: toggling passes the page's ids to the caller, while the switch writes
 * the setting straight to the settings store, and the new value comes back through `onlyMine`.
 */
import { useId } from 'react';
import { useTranslation } from 'react-i18next';
import { Switch } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { useSettingsStore } from '@/stores/settings-store';
import { isRosterPageSelected } from '../../lib/roster';

interface RosterBarProps {
  total: number;
  /** The clients of this page. */
  ids: readonly string[];
  /**
   * Its size is shown as the count, whether or not the ids are on this page.
   */
  selection: ReadonlySet<string>;
  onToggle: (ids: readonly string[]) => void;
  onlyMine: boolean;
}

/** Selects the whole page, and chooses between all clients and the trainer's own. */
export function RosterBar({ total, ids, selection, onToggle, onlyMine }: RosterBarProps) {
  const { t } = useTranslation();
  const switchId = useId();
  // When the page is not fully selected but holds at least one selected id, the checkbox shows the
  // mixed state. With 3 clients selected the label counts 3; with none, `0 || total` falls back to
  // the total. An empty page disables the checkbox.
  const isPageSelected = isRosterPageSelected(selection, ids);
  return (
    <div className="mx-4 flex h-10 shrink-0 items-center gap-2 whitespace-nowrap text-foreground-muted">
      <Checkbox
        aria-label={t('clients.list.selectPage')}
        // Short enough for the sidebar, and the same number as beside the actions.
        label={t(`clients.list.${selection.size > 0 ? 'selectedCount' : 'count'}`, {
          count: selection.size || total,
        })}
        checked={isPageSelected}
        indeterminate={!isPageSelected && ids.some((id) => selection.has(id))}
        disabled={ids.length === 0}
        onChange={() => onToggle(ids)}
        className="figures mr-auto"
      />
      <label htmlFor={switchId}>{t('clients.list.onlyMine')}</label>
      <Switch
        id={switchId}
        checked={onlyMine}
        onCheckedChange={(clientListShowOnlyMine) =>
          useSettingsStore.getState().updateSettings({ clientListShowOnlyMine })
        }
      />
    </div>
  );
}
