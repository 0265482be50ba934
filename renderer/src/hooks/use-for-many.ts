import { groupBy } from '@shared/core/group-by';
import type { EntityName } from '@shared/sdk/entity-channels';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showSuccessToast } from '@/lib/feedback';
import { friendlyError } from '@/lib/friendly-error';
import { invalidateEntityQueries } from '@/lib/query/query-invalidation';
import { useQueryClient } from '@/lib/query/view-query';
import { type Failed, writeForEach } from '@/lib/write-for-each';
import { useAction } from './use-action';

export interface Named {
  readonly id: string;
  readonly name: string;
}

export interface ForEach<Item, Result> {
  write(item: Item): Promise<Result>;
  /** Refreshed once at the end, not after each item. */
  readonly entities: readonly EntityName[];
  /** What the toast says of those for whom it succeeded. */
  done(results: readonly Result[]): string;
}

/** Of a dialog that does something for many. */
export interface ForManyProps<Item extends Named = Named> {
  readonly items: readonly Item[];
  /** Gets those for whom it is still to be done. */
  readonly onClose: (left: readonly Item[]) => void;
}

/**
 * Does one thing for many. Whoever it fails for is named in `failure`, with the reason, and they alone
 * are `left` for the next try.
 */
export function useForMany<Item extends Named>({ items, onClose }: ForManyProps<Item>) {
  const { t } = useTranslation();
  const cache = useQueryClient();
  const action = useAction();
  const [tried, setTried] = useState<readonly Item[]>();
  // Until the first try `items` may still grow and shrink: they come from reads.
  const left = tried ?? items;
  const [failed, setFailed] = useState<readonly Failed<Item>[]>([]);
  const failure = [...groupBy(failed, ({ error }) => friendlyError(error, t))].map(
    ([reason, theirs]) =>
      t('common.failedFor', {
        names: [...new Set(theirs.map(({ item }) => item.name))].join(', '),
        reason,
      }),
  );
  return {
    left,
    failure: failure.join(' '),
    isBusy: action.isBusy,
    close: () => onClose(left),
    /** For `chosen` alone, if some of those who are left don't need it. */
    run: <Result>({ write, entities, done }: ForEach<Item, Result>, chosen = left) =>
      action.run(async () => {
        setTried(left);
        const outcome = await writeForEach(chosen, write);
        await invalidateEntityQueries(cache, ...entities);
        // That there was nothing to do is worth a word too.
        if (outcome.results.length > 0 || outcome.failed.length === 0)
          showSuccessToast(done(outcome.results));
        setFailed(outcome.failed);
        const rest = outcome.failed.map(({ item }) => item);
        setTried(rest);
        if (rest.length === 0) onClose(rest);
      }),
  };
}
