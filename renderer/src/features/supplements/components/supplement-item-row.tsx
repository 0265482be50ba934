/*
 * Shows one supplement of a plan or template: name and category, brand and dose, comment, and its
 * schedule with the times. The row holds no state of its own; its buttons call back to the list,
 * which passes the form in as a child, shown below the row's content.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { RemoveButton } from '@/components/ui/remove-button';
import type { PlanDays } from '@/lib/rrule/rrule-utils';
import { doseLanguage, supplementDoseLine } from '../lib/dose-line';
import { scheduleSummary } from '../lib/item-form';
import type { EditorItemView } from '../lib/supplement-records';

interface SupplementItemRowProps {
  item: EditorItemView;
  /**
   * First and last day of the plan, in this order: they are spread into the last two arguments of
   * `scheduleSummary`.
   */
  days: PlanDays;
  /**
   * Kept apart from `canDelete` because an open form rules out editing another row but not
   * deleting one.
   */
  canEdit: boolean;
  canDelete: boolean;
  onEdit: () => void;
  onDelete: () => void;
  /** The item's form, while it is edited. */
  children?: ReactNode;
}

export function SupplementItemRow({
  item,
  days,
  canEdit,
  canDelete,
  onEdit,
  onDelete,
  children,
}: SupplementItemRowProps) {
  const { t, i18n } = useTranslation();
  // The times may be missing from an item; without the empty list as default the `join` below
  // would throw.
  const { name, brand, category, comment, rruleString, scheduledTimes = [] } = item;
  const { line } = supplementDoseLine(item, doseLanguage(i18n.language));
  // Two texts, either of which may be empty; empty ones are filtered out so that no separator is
  // left over. Times of 08:00 and 20:00 follow the summary as " · 08:00, 20:00". The clock beside
  // them depends on the rule alone, so an item with only fixed dates has none, but its narrow
  // column stays and keeps the texts of all rows aligned.
  const schedule = [
    scheduleSummary(t, rruleString, item.fixedDates, ...days),
    scheduledTimes.join(', '),
  ];
  return (
    <li className="border-hairline border-b py-2">
      <div className="flex items-center gap-3">
        <div className="min-w-0 flex-1">
          <p className="flex items-center gap-2">
            <span title={name} className="truncate font-medium">
              {name}
            </span>
            {category && <Badge variant="muted">{category}</Badge>}
          </p>
          <p className="text-foreground-muted">{[brand, line].filter(Boolean).join(' · ')}</p>
          {comment && <p className="text-2xs text-foreground-subtle">{comment}</p>}
        </div>
        <p className="figures flex w-2/5 items-center gap-1.5 text-foreground-muted">
          <span className="flex w-3.5 shrink-0">
            {rruleString?.trim() && (
              <UIcon name="clock" size={14} label={t('supplements.editor.scheduled')} />
            )}
          </span>
          {schedule.filter(Boolean).join(' · ')}
        </p>
        <div className="flex gap-1">
          <GlyphButton
            icon="edit"
            label={`${t('common.edit')}: ${name}`}
            disabled={!canEdit}
            onClick={onEdit}
          />
          <RemoveButton
            icon="trash"
            label={`${t('common.delete')}: ${name}`}
            disabled={!canDelete}
            onClick={onDelete}
          />
        </div>
      </div>
      {children}
    </li>
  );
}
