/*
 * Lists what became of a broadcast for each recipient, with a badge for the status and, where
 * there is one, a translated reason. Those not reached come first and are counted above the list.
 * It keeps no state: the outcomes and the way to start anew come from the caller.
 */
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui/badge';
import { Button } from '@/components/ui/button';
import type { BroadcastOutcome } from '../lib/broadcast-outcomes';

/**
 * `as const` keeps the statuses as literal keys, so that indexing with a status that has no tone
 * here fails the type check.
 */
const TONES = { sent: 'success', skipped: 'warning', failed: 'danger', unknown: 'info' } as const;

interface BroadcastOutcomeListProps {
  outcomes: readonly BroadcastOutcome[];
  onStartNew: () => void;
  disabled: boolean;
}

export function BroadcastOutcomeList({
  outcomes,
  onStartNew,
  disabled,
}: BroadcastOutcomeListProps) {
  const { t } = useTranslation();
  const sent = outcomes.filter(({ status }) => status === 'sent');
  // Everything but `sent` counts as not sent, `unknown` included. Filtering keeps the order within
  // both groups: sent, failed, sent, skipped is shown as failed, skipped, sent, sent, with a
  // notice of 2 out of 4.
  const others = outcomes.filter(({ status }) => status !== 'sent');
  return (
    <section aria-label={t('chat.broadcast.outcomes')} className="mt-3">
      <header className="flex items-center justify-between">
        <h2 className="font-semibold">{t('chat.broadcast.outcomes')}</h2>
        <Button type="button" variant="ghost" size="sm" disabled={disabled} onClick={onStartNew}>
          {t('chat.broadcast.startNew')}
        </Button>
      </header>
      {others.length > 0 && (
        <p role="status" className="text-warning-ink">
          {t('chat.broadcast.notSent', { count: others.length, all: outcomes.length })}
        </p>
      )}
      <ul>
        {[...others, ...sent].map(({ id, name, status, reasonKey }) => (
          <li key={id} className="flex min-h-8 items-center gap-3 border-hairline border-b">
            <span title={name} className="w-40 shrink-0 truncate font-medium">
              {name}
            </span>
            <span className="flex-1 text-foreground-muted">
              {reasonKey && t(`chat.broadcast.reasons.${reasonKey}`)}
            </span>
            <Badge variant={TONES[status]}>{t(`chat.broadcast.status.${status}`)}</Badge>
          </li>
        ))}
      </ul>
    </section>
  );
}
