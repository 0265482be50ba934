/*
 * Draws one form element as a sortable row with a drag handle, a title, a second line, badges and
 * a remove button. The outer component takes the drag state from the sortable hook and passes its
 * own props unchanged to a memoised body, which can therefore skip the renders a drag causes.
 * Selecting and removing are only reported upwards by id.
 */
import { type ElementNode, flattenPanels, isContentBlock } from '@shared/surveys/form-schema';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import { RemoveButton } from '@/components/ui/remove-button';
import { useSortableRow } from '@/components/ui/sortable-list';
import { i18n } from '@/i18n';
import { cn } from '@/lib/cn';
import { isFreshAnswerKey } from '../../lib/form-factories';
import { QuestionTypeBadge } from '../survey-badges';

/**
 * Counts the text before the ellipsis: 81 characters are cut to 80 and the ellipsis is added,
 * while exactly 80 stay whole.
 */
const PREVIEW_LENGTH = 80;

interface ElementCardProps {
  element: ElementNode;
  selected: boolean;
  onSelect: (id: string) => void;
  onRemove: (id: string) => void;
}

/** A drag redraws only this frame, not what it holds. */
export const ElementCard = memo((props: ElementCardProps) => {
  const { t } = useTranslation();
  // The id has to match the entry for this element in the list around it. A missing id becomes an
  // empty string here, as it does when the list joins its ids.
  const { rowProps, handleProps, isDragging } = useSortableRow({ id: props.element.id ?? '' });
  return (
    <li
      {...rowProps}
      className={cn(
        'relative flex h-13 items-center gap-2 rounded-card border px-2',
        props.selected
          ? 'border-edge bg-surface-2'
          : 'border-hairline bg-surface-1 hover:border-edge',
        isDragging && 'z-10 opacity-50',
      )}
    >
      <button
        type="button"
        {...handleProps}
        aria-label={`${t('surveys.builder.dragToReorder')}: ${nameOf(props.element)}`}
        title={t('surveys.builder.dragToReorder')}
        className="z-1 grid h-8 w-5 shrink-0 cursor-grab place-items-center rounded-inner text-foreground-subtle hover:text-foreground"
      >
        <UIcon name="grip" size={14} />
      </button>
      <CardBody {...props} />
    </li>
  );
});

/**
 * Tests with || so that an empty title falls through to the name. A fresh answer key is passed
 * over as well, and the translated fallback takes its place. It reads i18n directly because a hook
 * cannot be called in a plain function.
 */
const nameOf = ({ title, name }: ElementNode) =>
  title || (isFreshAnswerKey(name) ? '' : name) || i18n.t('surveys.builder.untitledQuestion');

/**
 * A panel lists what it holds, such as "Age · Weight"; a content_text block shows its text, other
 * content blocks their file name, and everything else its description. Only content_text sets
 * full, so the tooltip falls back to the shown text for the rest.
 */
function secondLine(element: ElementNode): { text: string | undefined; full?: string } {
  if (element.type === 'panel')
    return {
      text: flattenPanels(element.elements)
        .map(({ title, name }) => title || name)
        .join(' · '),
    };
  const { text = '', fileName } = element.metadata?.content ?? {};
  if (element.type !== 'content_text')
    return { text: isContentBlock(element.type) ? fileName : element.description };
  // The default above covers a missing text but not null. With null the ?. gives undefined, the
  // comparison is false and null is returned, so the card draws no second line.
  return {
    text: text?.length > PREVIEW_LENGTH ? `${text.slice(0, PREVIEW_LENGTH)}…` : text,
    full: text,
  };
}

const CardBody = memo(({ element, selected, onSelect, onRemove }: ElementCardProps) => {
  const { t } = useTranslation();
  const { id = '', type } = element;
  const title = nameOf(element);
  const { text, full } = secondLine(element);
  // Undefined for a panel, so a panel never shows the conditional or the required badge.
  const question = type === 'panel' ? undefined : element;
  return (
    <>
      {/* Its overlay makes the whole card select. */}
      <button
        type="button"
        aria-pressed={selected}
        title={title}
        onClick={() => onSelect(id)}
        className="min-w-0 flex-1 rounded-inner text-left after:absolute after:inset-0"
      >
        <span className="block truncate font-medium">{title}</span>
        {text && (
          <span
            className="relative z-1 block truncate text-2xs text-foreground-muted"
            title={full ?? text}
          >
            {text}
          </span>
        )}
      </button>
      {question?.visibleIf?.trim() && (
        <Badge variant="secondary">{t('surveys.builder.conditional')}</Badge>
      )}
      {question?.required && !isContentBlock(type) && (
        <Badge variant="warning">{t('surveys.form.required')}</Badge>
      )}
      <QuestionTypeBadge type={type} />
      <RemoveButton
        icon="trash"
        label={t('surveys.builder.removeQuestion')}
        aria-label={`${t('surveys.builder.removeQuestion')}: ${nameOf(element)}`}
        onClick={() => onRemove(id)}
      />
    </>
  );
});
