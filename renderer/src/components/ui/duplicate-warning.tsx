/*
 * Renders the outcome of a duplicate check that the caller has already run; nothing is looked up
 * here. Without potential duplicates it renders nothing, otherwise a sentence with the count and
 * one line for each match. It keeps no state, so a press on dismiss or on a match only calls back,
 * and the box stays until the caller removes it or passes another result.
 */
import type { DuplicateCheckResult } from '@shared/matching/duplicates';
import { useTranslation } from 'react-i18next';
import { Button } from './button';
import { UIcon } from './uicon';

export interface DuplicateWarningProps<Entity> {
  /**
   * Its flag alone decides whether the box shows; the count in the sentence is the length of the
   * match list.
   */
  result: DuplicateCheckResult<Entity>;
  /** Plural noun of the kind of record, translated. */
  entityLabel: string;
  /** The caller hides it afterwards. */
  onDismiss?: () => void;
  /** Opens the record that exists already. */
  onSelect?: (entity: Entity) => void;
}

/** Says that what is about to be created most likely exists. */
export function DuplicateWarning<Entity>({
  result: { hasPotentialDuplicates, matches },
  entityLabel,
  onDismiss,
  onSelect,
}: DuplicateWarningProps<Entity>) {
  const { t } = useTranslation();
  // Stays below the translation hook: React needs the same hooks on each render, also when a later
  // result turns the flag on.
  if (!hasPotentialDuplicates) return null;
  // Similarity is a fraction shown as a whole percentage, so 0.876 reads as 88. A matched field
  // without a translation of its own appears under its raw name. Without `onSelect` the value is
  // plain text, so that nothing looks pressable that does nothing.
  return (
    <div role="status" className="flex gap-2 rounded-control bg-warning-surface py-3 pr-2 pl-3">
      <UIcon name="triangle-warning" className="mt-0.5 shrink-0 text-warning-ink" />
      <div className="min-w-0 flex-1">
        <p className="text-foreground-muted">
          <strong className="mr-2 font-medium text-foreground">
            {t('common.duplicateWarning.title')}
          </strong>
          {t('common.duplicateWarning.body', { count: matches.length, entityLabel })}
        </p>
        <ul className="mt-1">
          {matches.map(({ entity, similarity, matchedField, matchedValue }, i) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the list is replaced as a whole
            <li key={i} className="flex flex-wrap gap-x-2">
              {onSelect ? (
                <button
                  type="button"
                  onClick={() => onSelect(entity)}
                  className="min-w-0 break-words rounded-inner text-left font-medium underline underline-offset-2 hover:text-accent-ink"
                >
                  {matchedValue}
                </button>
              ) : (
                <span className="min-w-0 break-words font-medium">{matchedValue}</span>
              )}
              <span className="figures text-foreground-muted">
                {t('common.duplicateWarning.matchPercent', {
                  percent: Math.round(similarity * 100),
                })}{' '}
                {t('common.duplicateWarning.matchedOn', {
                  field: t(`common.duplicateWarning.field.${matchedField}`, {
                    defaultValue: matchedField,
                  }),
                })}
              </span>
            </li>
          ))}
        </ul>
      </div>
      {onDismiss && (
        <Button type="button" variant="ghost" size="sm" onClick={onDismiss} className="-my-1">
          {t('common.duplicateWarning.dismiss')}
        </Button>
      )}
    </div>
  );
}
