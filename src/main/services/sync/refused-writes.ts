import type { SyncDeadLetterEvent } from '@shared/bridge/dead-letter';
import { onDeadLetter } from '../broadcast';
import { openScopeMarkers, SCOPE_MARKER_TABLE } from '../persistence/scope/scope-markers';
import { SCOPE_PURGE_PLAN } from '../persistence/scope/scope-plan';
import { sdkStorage } from '../persistence/sdk-storage';
import { mainSdkService } from '../sdk/main-sdk-service';
import { CLIENT_LOST } from '../sdk/offline/server/failures';
import { sdkSyncService } from './sdk-sync-service';

/**
 * Refusals that no window has reported yet. Edits of an earlier session are sent as soon
 * as the application starts, so they may be refused before there is a window.
 */
let unreported: SyncDeadLetterEvent[] = [];
onDeadLetter((letter) => {
  unreported.push(letter);
  // The session may end before a window has taken over the words, which are nowhere else by now.
  const author = mainSdkService.getUserId();
  if (author && letter.text)
    sdkStorage.pageItems.keepWords(author, { [letter.text]: letter.about ?? '' });
});

type Explain = (letter: SyncDeadLetterEvent) => SyncDeadLetterEvent;

/** What the loss of a client closes: a task about them, for instance, stays open to the team. */
const CLOSED = new Set(SCOPE_PURGE_PLAN.map(({ table }) => table));

/** Says of each that the loss of a client has closed that this is why. */
async function explainerOf(letters: readonly SyncDeadLetterEvent[]): Promise<Explain> {
  const author = mainSdkService.getUserId() ?? '';
  const concernsClient = ({ clientId, table }: SyncDeadLetterEvent) =>
    CLOSED.has(table) && (clientId ?? author) !== author;
  // What was written offline is sent before anything is pulled: the refusal may be the first news.
  if (letters.some(concernsClient))
    await sdkSyncService.syncSingleTable(SCOPE_MARKER_TABLE).catch(() => undefined);
  const lost = openScopeMarkers(sdkStorage.getRows(SCOPE_MARKER_TABLE), author);
  const { code, permission_reason: permissionReason } = CLIENT_LOST;
  return (letter) =>
    concernsClient(letter) && lost.has(letter.clientId ?? '')
      ? { ...letter, code, permissionReason }
      : letter;
}

export async function takeRefusedWrites(): Promise<readonly SyncDeadLetterEvent[]> {
  const explain = await explainerOf(unreported);
  return unreported.splice(0).map(explain);
}

/** Does the work, and tells what was refused meanwhile; the windows still get to report it. */
export async function withRefusedWrites<Result>(
  work: () => Promise<Result>,
): Promise<readonly [Result, readonly SyncDeadLetterEvent[]]> {
  const refused: SyncDeadLetterEvent[] = [];
  const release = onDeadLetter((letter) => refused.push(letter));
  try {
    const result = await work();
    return [result, refused.map(await explainerOf(refused))];
  } finally {
    release();
  }
}

export function clearRefusedWrites(): void {
  unreported = [];
}
