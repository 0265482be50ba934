import type { SyncDeadLetterEvent } from '@shared/bridge/members/sync';
import { onDeadLetter } from '../broadcast';
import { keepUnsavedWords } from '../persistence/unsaved-words';
import { mainSdkService } from '../sdk/main-sdk-service';

/**
 * Refusals that no window has reported yet. Edits of an earlier session are sent as soon
 * as the application starts, so they may be refused before there is a window.
 */
let unreported: SyncDeadLetterEvent[] = [];
onDeadLetter((letter) => {
  unreported.push(letter);
  // The session may end before a window has taken over the words, which are nowhere else by now.
  const author = mainSdkService.getUserId();
  if (author && letter.text) keepUnsavedWords(author, [letter.text]);
});

export const takeRefusedWrites = (): readonly SyncDeadLetterEvent[] => unreported.splice(0);

export function clearRefusedWrites(): void {
  unreported = [];
}
