/*
 * Offers a button for each question type, in one section for questions and one for content blocks,
 * and passes the type of the pressed one to onAdd. What is added, and where, is up to the caller.
 */
import { isContentBlock, QUESTION_TYPES, type QuestionType } from '@shared/surveys/form-schema';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { pressedOnce } from '@/components/ui/remove-button';
import type { IconName } from '@/styles/icon-names';

/**
 * The Record type demands an entry per QuestionType, so a new type does not compile until it has
 * an icon here.
 */
const ICONS: Record<QuestionType, IconName> = {
  text: 'text',
  textarea: 'note',
  richtext: 'bold',
  email: 'mail',
  url: 'link',
  date: 'calendar',
  radio: 'check-circle',
  checkbox: 'check-square',
  dropdown: 'list',
  autocomplete: 'search',
  number: 'hashtag',
  rating: 'star',
  slider: 'sliders',
  switch: 'toggle-right',
  file: 'attach',
  html: 'code',
  content_text: 'file-doc',
  content_image: 'image',
  content_video: 'video-camera',
  content_pdf: 'file-pdf',
};

/**
 * Filtered once at load, by one test and its negation, so each type lands in exactly one group and
 * keeps its order from QUESTION_TYPES. The heading serves as React key and as the end of a
 * translation key, for which "as const" keeps it a literal.
 */
const GROUPS = [
  { heading: 'addQuestion', types: QUESTION_TYPES.filter((type) => !isContentBlock(type)) },
  { heading: 'addContentBlock', types: QUESTION_TYPES.filter(isContentBlock) },
] as const;

export const Toolbox = memo(({ onAdd }: { onAdd: (type: QuestionType) => void }) => {
  const { t } = useTranslation();
  return GROUPS.map(({ heading, types }) => (
    <section
      key={heading}
      aria-label={t(`surveys.builder.${heading}`)}
      className="flex flex-col gap-2"
    >
      <h3 className="font-semibold">{t(`surveys.builder.${heading}`)}</h3>
      <div className="grid grid-cols-[repeat(auto-fill,minmax(156px,1fr))] gap-2">
        {types.map((type) => (
          <Button
            key={type}
            ref={pressedOnce}
            variant="secondary"
            size="sm"
            className="justify-start font-normal"
            onClick={() => onAdd(type)}
          >
            <UIcon name={ICONS[type]} size={14} className="text-foreground-muted" />
            <span className="truncate">{t(`surveys.builder.toolbox.${type}`)}</span>
          </Button>
        ))}
      </div>
    </section>
  ));
});
