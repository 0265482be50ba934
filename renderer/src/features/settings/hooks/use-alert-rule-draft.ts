/*
 * Holds the unsaved edits of one alert rule on top of the rule the server last gave. A save reads
 * the rules afresh, lays the edits over the current one, clamps the thresholds and sends the
 * result; the answer then goes into the cached list and the draft is dropped. The same write also
 * serves closing the window with unsaved edits.
 */
import type { AlertRule } from '@shared/analytics/alert-rule';
import { useState } from 'react';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { refuseToClose } from '@/hooks/use-unsent-guard';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQueryClient } from '@/lib/query/view-query';
import { clampThresholds, type Thresholds } from '../lib/alert-thresholds';

interface Values {
  readonly enabled: boolean;
  readonly thresholds: Thresholds;
}

/**
 * Goes through the names in `a` only, so the edited values belong first. The comparison is strict:
 * an emptied field differs from any number.
 */
const differ = (a: Values, b: Values): boolean =>
  a.enabled !== b.enabled ||
  Object.entries(a.thresholds).some(([name, value]) => value !== b.thresholds[name]);

/** The edits of one rule. What isn't edited follows the server. */
export function useAlertRuleDraft(rule: AlertRule) {
  const cache = useQueryClient();
  const [draft, setDraft] = useState<Partial<Values>>();
  // The merge is shallow: edited `thresholds` replace the whole set, so an edit must carry the
  // unchanged ones too.
  const values: Values = { ...rule, ...draft };
  const isDirty = differ(values, rule);

  const write = useIpcMutation(
    async (edits: Partial<Values> = {}) => {
      const { rules } = unwrap(await ipc.contracts.listAlertRules());
      // Read again because the update sends both parts. If only `enabled` was edited and the days
      // went from 3 to 5 elsewhere, the 5 is kept. A rule no longer listed falls back to the one
      // passed in.
      const latest = rules.find(({ rule_kind }) => rule_kind === rule.rule_kind) ?? rule;
      const { enabled, thresholds }: Values = { ...latest, ...edits };
      return ipc.contracts.updateAlertRule(rule.rule_kind, {
        enabled,
        thresholds: clampThresholds(rule.rule_kind, thresholds),
      });
    },
    {
      // The cache is updated before the draft is cleared; otherwise the fields would fall back to
      // the old values for a moment.
      async onSuccess(saved, sent) {
        const key = queryKeys.alertRules.all();
        cache.setQueryData(
          key,
          (list?: { rules: readonly AlertRule[] }) =>
            list && {
              rules: list.rules.map((each) => (each.rule_kind === saved.rule_kind ? saved : each)),
            },
        );
        // Every edit makes a new draft, so one typed since the request is kept.
        setDraft((now) => (now === sent ? undefined : now));
        await refreshReads(cache, [key]);
      },
    },
  );

  // An emptied threshold refuses the close, as clamping would let the empty text through to the
  // server.
  useWindowCloseSave(
    () => isDirty,
    () =>
      Object.values(values.thresholds).includes('') ? refuseToClose() : write.mutateAsync(draft),
    {
      getDraft: () => JSON.stringify({ rule_kind: rule.rule_kind, ...values }, null, 2),
      discard() {
        setDraft(undefined);
        return true;
      },
    },
  );

  return {
    values,
    isDirty,
    isSaving: write.isPending,
    edit: (change: Partial<Values>) => setDraft({ ...draft, ...change }),
    save: () => write.mutate(draft),
  };
}
