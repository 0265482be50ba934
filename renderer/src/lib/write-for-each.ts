/*
 * Writes items one after another and sorts the outcomes into results and failures, while
 * `finishBeforeClosing` holds the promise of the whole run.
 */
import { currentActorScope } from '@/stores/auth-store';
import { finishBeforeClosing } from './editors/finish-before-closing';

export interface Failed<Item> {
  readonly item: Item;
  readonly error: unknown;
}

/** Runs a write for every item in turn. One's failure never stops the others. */
export const writeForEach = <Item, Result>(
  items: readonly Item[],
  write: (item: Item) => Promise<Result>,
) => finishBeforeClosing(inTurn(items, write));

async function inTurn<Item, Result>(
  items: readonly Item[],
  write: (item: Item) => Promise<Result>,
) {
  const scope = currentActorScope();
  const results: Result[] = [];
  const failed: Failed<Item>[] = [];
  for (const item of items) {
    // Checked before each write, so that the remaining items aren't written under another account.
    // The whole call then rejects, and the outcomes gathered so far are lost with it.
    if (currentActorScope() !== scope) throw new Error('ACTOR_SCOPE_CHANGED');
    await write(item).then(
      (result) => results.push(result),
      (error: unknown) => failed.push({ item, error }),
    );
  }
  return { results, failed };
}
