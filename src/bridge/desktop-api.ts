/*
 * Turns the shared table of bridge members into the `desktopApi` object. `createDesktopApi` walks
 * the table and keeps its nesting; for each member it takes a handwritten implementation if there
 * is one and otherwise generates a forwarder from the member's kind and channel. All of them work
 * through the one shell passed in.
 */
import { type BridgeMembers, bridgeMembers, type DesktopApi } from '@shared/bridge/bridge-members';
import { type BridgeMember, isMember, type MemberTable } from '@shared/bridge/member';
import type { StoredMutationRecord } from '@shared/bridge/members/unexposed';
import { asArray, asRecord, isText } from '@shared/core/guards';
import { releaseAll } from '@shared/core/release';
import { createPerformanceMembers } from './performance-members';
import type { BridgeShell } from './shell';

type Listener = (payload: unknown) => void;

/**
 * Keeps only the top-level names whose table entry has kind `own`, so adding such an entry without
 * an implementation in `createOwnMembers` fails type checking.
 */
type OwnMembers = {
  [Name in keyof BridgeMembers as BridgeMembers[Name] extends BridgeMember<'own'>
    ? Name
    : never]: DesktopApi[Name & keyof DesktopApi];
};

const isStoredMutation = (value: unknown): value is StoredMutationRecord =>
  isText(asRecord(value).id);

/** The members that do more than forward. */
function createOwnMembers(shell: BridgeShell): OwnMembers {
  return {
    platform: shell.platform,
    ...createPerformanceMembers(shell),

    onWindowStateChange: (listener) =>
      releaseAll(
        (['maximized', 'unmaximized'] as const).map((state) =>
          shell.on(`window-${state}`, () => listener(state)),
        ),
      ),

    rendererLog: (level, tag, ...args) => shell.send('renderer:log', [{ level, tag, args }]),

    // Records without a text `id` are left out silently. A rejected request rejects this call too,
    // and no envelope with `success: false` is produced.
    async mutationQueueLoad() {
      const records = asArray(await shell.invoke('mutation-queue:load', []));
      return { success: true, data: records.filter(isStoredMutation) };
    },
  };
}

/** Passes arguments and responses through unchanged. */
function forwarder({ kind, channel }: BridgeMember, shell: BridgeShell): unknown {
  switch (kind) {
    case 'request':
      return (...args: unknown[]) => shell.invoke(channel, args);
    case 'message':
      return (...args: unknown[]) => shell.send(channel, args);
    case 'event':
      return (listener: Listener) => shell.on(channel, (payload) => listener(payload));
    case 'topic':
      // The channel acts as a prefix: `sync:changes:` with the name `client_notes` subscribes to
      // `sync:changes:client_notes`.
      return (name: string, listener: Listener) =>
        shell.on(`${channel}${name}`, (payload) => listener(payload));
    case 'own':
      // Runs while the API is being built, so a missing implementation stops `createDesktopApi`
      // itself and not a later call.
      throw new Error(`The bridge script has no code for the member on "${channel}"`);
  }
}

/** `desktopApi`, built from the table of members. */
export function createDesktopApi(shell: BridgeShell): Readonly<Record<string, unknown>> {
  const own: Readonly<Record<string, unknown>> = createOwnMembers(shell);
  const build = (table: MemberTable): Record<string, unknown> =>
    Object.fromEntries(
      Object.entries(table).map(([name, entry]) => [
        name,
        isMember(entry) ? (own[name] ?? forwarder(entry, shell)) : build(entry),
      ]),
    );
  return build(bridgeMembers);
}
