/*
 * Registers the built-in and client commands and, while the palette is open, lists those that
 * match the query under headings. The query, the recent commands and the open state live in the
 * palette store, while the selection and the number of rendered rows belong to the open dialog.
 * The store's filtered commands are grouped and flattened into one list, from which the starting
 * row is worked out. The selected index in that list then decides which row is highlighted and how
 * many are rendered.
 */
import { groupBy } from '@shared/core/group-by';
import { type UIEvent, useId, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useKeyboard } from '@/hooks/use-keyboard';
import { useUsageOverlay } from '@/hooks/use-usage-overlay';
import { formatShortcut } from '@/lib/input/shortcut';
import { type PaletteCommand, useCommandPaletteStore } from '@/stores/command-palette-store';
import { useActiveTab } from '@/stores/layout-store';
import { FinderDialog } from '../finder/finder-dialog';
import { FinderOption } from '../finder/finder-option';
import { useBuiltinCommands } from './builtin-commands';
import { useClientCommands } from './use-client-commands';

/** A roster can hold thousands: rows are rendered as the user gets to them. */
const ROWS_AT_ONCE = 20;

/**
 * The hooks run while the palette is closed too, so that the shortcut can open it. The dialog is
 * mounted anew at each opening, which is what resets its selection and scrolled rows.
 */
export function CommandPalette() {
  const isOpen = useCommandPaletteStore((palette) => palette.isOpen);
  useBuiltinCommands();
  useClientCommands(isOpen);
  useUsageOverlay('command_palette', isOpen);
  useKeyboard('ctrl+k', useCommandPaletteStore.getState().toggle, {
    label: 'Command Palette',
    category: 'Navigation',
  });
  return isOpen && <OpenPalette />;
}

/** The commands in the order of their rows. Moving the selection doesn't rank them again. */
function useListing() {
  const { t } = useTranslation();
  const palette = useCommandPaletteStore();
  const scope = useActorScope();
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is available follows the identity
  return useMemo(() => {
    // A query of nothing but spaces counts as empty here. Once there is real text the set is
    // empty, so recent commands fall back under their own category.
    const recent = new Set(palette.query.trim() ? [] : palette.recent);
    const headingOf = ({ id, category }: PaletteCommand) =>
      recent.has(id) ? t('commands.category.recent') : category || t('commands.category.general');
    // Grouping may move commands past each other, so the flattened groups, not the filtered
    // commands, give the order in which the arrow keys must step.
    const groups = groupBy(palette.getFilteredCommands(), headingOf);
    return { listed: [...groups.values()].flat(), headingOf };
  }, [palette, scope, t]);
}

/**
 * Where the selection begins. Beside a client it is the one before, so that two keys lead back and
 * forth, and never another command that was used last, which might undo something.
 */
function useStart(listed: readonly PaletteCommand[]): number {
  const { query, recent } = useCommandPaletteStore();
  const shownId = useActiveTab()?.params.clientId;
  // With no other recent client in the list the result is -1, so nothing is selected: Enter does
  // nothing and one step down reaches row 0.
  if (query || !shownId) return 0;
  return listed.findIndex(
    ({ id }) => id.startsWith('client:') && id !== `client:${shownId}` && recent.includes(id),
  );
}

function OpenPalette() {
  const { t } = useTranslation();
  const listId = useId();
  const { query, setQuery, close, executeCommand } = useCommandPaletteStore();
  const { listed, headingOf } = useListing();
  // By id, so that commands registered meanwhile can't move another one under Enter.
  const [selectedId, setSelectedId] = useState<string>();
  const [scrolledRows, setScrolledRows] = useState(0);

  const start = useStart(listed);
  // Gives -1 before the first move and also when the selected command has left the list. Either
  // way the selection falls back to the start.
  const chosen = listed.findIndex(({ id }) => id === selectedId);
  const index = chosen < 0 ? start : chosen;
  const selected = listed[index];
  // The selected row is within the slice wherever it is. At index 0 without scrolling 20 rows are
  // rendered, at index 25 it is 45.
  const shown = listed.slice(0, Math.max(index, scrolledRows) + ROWS_AT_ONCE);

  function showMore({ currentTarget: list }: UIEvent) {
    // True once less than half a visible height remains below. With 400 px visible of 1000, that
    // is from a scrollTop above 400. Each such scroll adds 20 rows until the list is used up.
    const isNearEnd = list.scrollTop + 1.5 * list.clientHeight > list.scrollHeight;
    if (isNearEnd) setScrolledRows(shown.length);
  }

  return (
    <FinderDialog
      label={t('commands.title')}
      placeholder={t('commands.placeholder')}
      query={query}
      onQueryChange={(text) => {
        setQuery(text);
        // A new text starts over at the first row, and the row count shrinks again with it.
        setSelectedId(undefined);
        setScrolledRows(0);
      }}
      listId={listId}
      selectedId={selected && `${listId}:${selected.id}`}
      onStep={(step) => setSelectedId((listed[index + step] ?? selected)?.id)}
      onChoose={() => selected && executeCommand(selected.id)}
      onClose={close}
    >
      <div
        key={query}
        id={listId}
        role="listbox"
        tabIndex={-1}
        onScroll={showMore}
        className="overflow-y-auto p-2 empty:hidden"
      >
        {[...groupBy(shown, headingOf)].map(([heading, commands]) => (
          // biome-ignore lint/a11y/useSemanticElements: a group of options is not a fieldset
          <div key={heading} role="group" aria-label={heading}>
            <p aria-hidden className="px-3 pt-2 pb-1 text-2xs text-foreground-muted">
              {heading}
            </p>
            {commands.map(({ id, icon = 'arrow-right', label, description, shortcut }) => (
              <FinderOption
                key={id}
                id={`${listId}:${id}`}
                icon={icon}
                label={label}
                query={query}
                description={description}
                hint={shortcut && formatShortcut(shortcut)}
                selected={id === selected?.id}
                onSelect={() => setSelectedId(id)}
                onChoose={() => executeCommand(id)}
              />
            ))}
          </div>
        ))}
      </div>
      {listed.length === 0 && (
        <p role="status" className="p-5 text-foreground-muted">
          {t('commands.empty')}
        </p>
      )}
    </FinderDialog>
  );
}
