/*
 * Shows one generator in a dialog: its client exceptions first, where they apply, then the list of
 * its runs. The runs come from `useGeneratorLogs` through `ReadView`, which hands over the loaded
 * items. Each run becomes one row, with the time on the left and its remaining fields joined into
 * a single line by `detailsOf` and `runFact`.
 */
import { asRecord, isText } from '@shared/core/guards';
import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Dialog } from '@/components/ui';
import { EmptyNote } from '@/components/ui/empty-note';
import { useTablePermission } from '@/hooks/use-table-permission';
import { enumLabel } from '@/lib/enum-label';
import { formatDateTime } from '@/lib/format';
import { useGeneratorLogs } from '../../hooks/use-task-generators';
import { textOf } from '../../lib/board-filters';
import type { TaskGeneratorListItem } from '../../lib/generator-model';
import { ClientExceptions } from './client-exceptions';

/**
 * Fields left out of a run's details: names with a leading underscore, `id` and `at` alone or as
 * the last part after an underscore, and `sync_version`. So `generated_at` is dropped here and
 * appears only as the row's time, while `format` would stay, because no underscore precedes its
 * "at".
 */
const BOOKKEEPING = /^_|(^|_)(id|at)$|^sync_version$/;

/**
 * Text is printed as it is, except that a `status` is looked up as a label. Whatever `isText`
 * rejects goes through `JSON.stringify`, so nested objects stay readable.
 */
function runFact(t: TFunction, field: string, value: unknown): string {
  const label = enumLabel(t, 'generatorRunField', field);
  if (!isText(value)) return `${label}: ${JSON.stringify(value)}`;
  return `${label}: ${field === 'status' ? enumLabel(t, 'generatorRunStatus', value, value) : value}`;
}

/** Whatever else the server recorded about a run. It may add fields that the catalogue lacks. */
const detailsOf = (t: TFunction, run: object) =>
  Object.entries(run)
    .filter(([field, value]) => value !== null && !BOOKKEEPING.test(field))
    .map(([field, value]) => runFact(t, field, value))
    .join(' · ');

interface GeneratorRunsProps {
  generator: TaskGeneratorListItem;
  onClose: () => void;
}

export function GeneratorRuns({ generator, onClose }: GeneratorRunsProps) {
  const { t } = useTranslation();
  const { canView } = useTablePermission('trigger_client_overrides');
  // The runs hook is called inside the JSX, so it must stay outside every condition, or the order
  // of hooks would change between renders.
  return (
    <Dialog open size="wide" title={generator.name} onClose={onClose}>
      <div className="flex flex-col gap-6">
        {canView && generator.scheduleType === 'triggered' && (
          <ClientExceptions generatorId={generator.id} />
        )}
        <section aria-label={t('taskGenerators.runs')}>
          <h3 className="mb-2 font-semibold">{t('taskGenerators.newestRuns')}</h3>
          <ReadView read={useGeneratorLogs(generator.id)}>
            {({ items }) =>
              items.length === 0 ? (
                <EmptyNote>{t('taskGenerators.noRuns')}</EmptyNote>
              ) : (
                <ul>
                  {items.map((run) => (
                    <li key={run.id} className="flex gap-4 border-hairline border-t py-1.5">
                      <span className="figures shrink-0">
                        {formatDateTime(textOf(asRecord(run).generated_at))}
                      </span>
                      <span className="text-foreground-muted">{detailsOf(t, run)}</span>
                    </li>
                  ))}
                </ul>
              )
            }
          </ReadView>
        </section>
      </div>
    </Dialog>
  );
}
