/*
 * Keeps the palette's commands, its open state and query, and the ids run lately. Registering
 * stamps a command with the current actor scope, and both listing and running compare that stamp
 * with the scope of the moment. After a change of role a command therefore stays stored but
 * hidden, until it is registered again or the old identity returns. An account reset forgets
 * everything.
 */
import { create } from 'zustand';
import { rankCommands } from '@/lib/command-ranking';
import type { IconName } from '@/styles/icon-names';
import { onAccountReset } from './account-reset';
import { currentActorScope } from './auth-store';

export interface PaletteCommand {
  readonly id: string;
  readonly label: string;
  /** The heading of its group; empty means "General". */
  readonly category: string;
  /** Only shown: the palette binds nothing. */
  readonly shortcut?: string;
  readonly icon?: IconName;
  readonly keywords?: readonly string[];
  /** Where it leads. */
  readonly description?: string;
  readonly isAvailable?: () => boolean;
  readonly handler: () => void;
}

interface RegisteredCommand extends PaletteCommand {
  /** The identity that it was built for. No other one sees or runs it. */
  readonly scope: string;
}

export interface CommandPaletteState {
  readonly isOpen: boolean;
  readonly query: string;
  readonly commands: readonly RegisteredCommand[];
  /** Ids, the latest first. */
  readonly recent: readonly string[];
  open(): void;
  close(): void;
  toggle(): void;
  setQuery(query: string): void;
  /** Moves a known id to the end. */
  registerCommand(command: PaletteCommand): void;
  /** Keeps a known id in its place. */
  registerCommands(commands: readonly PaletteCommand[]): void;
  unregisterCommand(id: string): void;
  unregisterCommands(ids: readonly string[]): void;
  executeCommand(id: string): void;
  getFilteredCommands(): readonly PaletteCommand[];
}

const MAX_RECENT = 10;

/**
 * The scope is compared first, so the command's own check never runs for another identity. Without
 * such a check it counts as available.
 */
const isAvailable = (command: RegisteredCommand, scope: string): boolean =>
  command.scope === scope && (command.isAvailable?.() ?? true);

export const useCommandPaletteStore = create<CommandPaletteState>((set, get) => ({
  isOpen: false,
  query: '',
  commands: [],
  recent: [],
  open: () => set({ isOpen: true, query: '' }),
  close: () => set({ isOpen: false, query: '' }),
  toggle: () => set({ isOpen: !get().isOpen, query: '' }),
  setQuery: (query) => set({ query }),

  registerCommand(command) {
    const others = get().commands.filter(({ id }) => id !== command.id);
    set({ commands: [...others, { ...command, scope: currentActorScope() }] });
  },
  registerCommands(added) {
    const scope = currentActorScope();
    // A Map keeps the position of a key that is set again: `a, b, c` with `b, d` added gives `a,
    // b, c, d`. If `added` names an id twice, the later command wins.
    const byId = new Map(get().commands.map((command) => [command.id, command]));
    for (const command of added) byId.set(command.id, { ...command, scope });
    set({ commands: [...byId.values()] });
  },
  unregisterCommand: (id) => get().unregisterCommands([id]),
  unregisterCommands(ids) {
    const gone = new Set(ids);
    const commands = get().commands.filter(({ id }) => !gone.has(id));
    // Withdrawing unknown ids sets nothing, so subscribers aren't woken.
    if (commands.length < get().commands.length) set({ commands });
  },

  executeCommand(id) {
    const command = get().commands.find((each) => each.id === id);
    // Checked again here, because identity or availability may have changed since the list was
    // drawn.
    if (!command || !isAvailable(command, currentActorScope())) return;
    // The Set keeps the first occurrence, so running `a` with `b, a` stored gives `a, b`, and the
    // cut comes after duplicates are gone.
    const recent = [...new Set([id, ...get().recent])].slice(0, MAX_RECENT);
    // Closed first, or closing would take along an overlay that the handler opens.
    set({ recent, isOpen: false, query: '' });
    command.handler();
  },

  getFilteredCommands() {
    const { commands, query, recent } = get();
    const scope = currentActorScope();
    const candidates = commands.filter((command) => isAvailable(command, scope));
    // A query of spaces alone counts as none and shows the recent list.
    if (query.trim()) return rankCommands(candidates, query);
    // A recent id without an available command adds nothing, as `flatMap` flattens the empty array
    // away. The id stays in `recent`, so the command regains its place once it is available again.
    return [
      ...recent.flatMap((id) => candidates.find((command) => command.id === id) ?? []),
      ...candidates.filter(({ id }) => !recent.includes(id)),
    ];
  },
}));

// Drops the registered commands as well, so they must be registered anew after the next sign-in.
onAccountReset(() => useCommandPaletteStore.setState(useCommandPaletteStore.getInitialState()));
