import type { SyncDeadLetterEvent } from '@shared/bridge/members/sync';
import { onDeadLetter } from '../broadcast';

/**
 * Refusals that no window has reported yet. Edits of an earlier session are sent as soon
 * as the application starts, so they may be refused before there is a window.
 */
let unreported: SyncDeadLetterEvent[] = [];
onDeadLetter((letter) => unreported.push(letter));

export const takeRefusedWrites = (): readonly SyncDeadLetterEvent[] => unreported.splice(0);

export function clearRefusedWrites(): void {
  unreported = [];
}
