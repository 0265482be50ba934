/*
 * Shows a client's exercise swaps, newest first, in a section that folds open and shut. One page
 * of log rows is read for the user and, when known, the company; the exercise ids on it are then
 * resolved to names. The same page feeds the count in the heading and the list below, so it is
 * read even while the section is folded.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Badge, EmptyState, UIcon } from '@/components/ui';
import { useExerciseNameLookup } from '@/features/exercises/hooks/use-exercise-name-lookup';
import { useClientTimezone } from '@/hooks/use-client-day';
import { useCompanyId } from '@/hooks/use-company-id';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { NO_VALUE } from '@/lib/format';
import { whereEquals } from '@/lib/query/filters';
import { formatSessionDate } from '../lib/session-format';

interface ExerciseSwapLogPanelProps {
  /**
   * Without it nothing is read and nothing is shown. It is not among the filters, so the rows are
   * chosen by user and company.
   */
  clientContractId: string | null;
  userId: string;
  /**
   * Read at the first render as the starting state; a later change of this prop does not fold or
   * unfold the section.
   */
  defaultCollapsed?: boolean;
  /**
   * Caps the heading's count too: with 70 swaps and the default of 50, the badge says 50.
   */
  limit?: number;
}

export function ExerciseSwapLogPanel({
  clientContractId,
  userId,
  defaultCollapsed = true,
  limit = 50,
}: ExerciseSwapLogPanelProps) {
  const { t } = useTranslation();
  const companyId = useCompanyId();
  const timezone = useClientTimezone(userId);
  const [isCollapsed, setCollapsed] = useState(defaultCollapsed);
  // The company filter is left out while there is no company id, rather than sent with an empty
  // value.
  const filters = [
    whereEquals('user_id', userId),
    ...(companyId ? [whereEquals('company_id', companyId)] : []),
  ];
  const read = useEntityPageAdvanced(
    'exerciseSwapLogs',
    { filters, orderBy: 'swapped_at', orderDir: 'DESC', limit },
    { enabled: Boolean(clientContractId) },
  );
  // Empty until the page arrives, which hides the badge and gives the name lookup nothing to find.
  const swaps = read.data?.items ?? [];
  // Both sides of each swap go into one lookup for the whole list, so the rows below just call
  // nameOf.
  const nameOf = useExerciseNameLookup(
    swaps.flatMap((swap) => [swap.previous_exercise_id, swap.new_exercise_id]),
  );
  // This return has to stay below the hooks, since React needs them to run in the same order on
  // each render.
  if (!clientContractId) return null;
  return (
    <section aria-label={t('workouts.swaps.title')} className="border-hairline border-t">
      <button
        type="button"
        aria-expanded={!isCollapsed}
        className="flex h-11 w-full items-center gap-2 font-semibold"
        onClick={() => setCollapsed(!isCollapsed)}
      >
        <UIcon name="repeat" size={16} />
        {t('workouts.swaps.title')}
        {swaps.length > 0 && <Badge variant="muted">{swaps.length}</Badge>}
        <UIcon
          name={isCollapsed ? 'chevron-right' : 'chevron-down'}
          size={16}
          className="ml-auto"
        />
      </button>
      {!isCollapsed && (
        <ReadView read={read}>
          {({ items }) =>
            items.length === 0 ? (
              <EmptyState
                title={t('workouts.swaps.noSwaps')}
                description={t('workouts.swaps.noSwapsDesc')}
              />
            ) : (
              <ul>
                {items.map((swap) => (
                  <li key={swap.id} className="grid grid-cols-[1fr_auto] gap-x-2 py-1.5">
                    <span>
                      {t('workouts.swaps.swapToAlternative', {
                        from: nameOf(swap.previous_exercise_id, NO_VALUE),
                        to: nameOf(swap.new_exercise_id, NO_VALUE),
                      })}
                    </span>
                    <span className="text-foreground-subtle">
                      {formatSessionDate(swap.swapped_at ?? swap.created_at, timezone)}
                    </span>
                    {swap.reason_note && (
                      <p className="text-foreground-muted">{swap.reason_note}</p>
                    )}
                  </li>
                ))}
              </ul>
            )
          }
        </ReadView>
      )}
    </section>
  );
}
