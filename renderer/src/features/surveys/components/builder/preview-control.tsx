/*
 * Draws the input that fits a question's type and reports each answer through onChange. The value
 * comes in untyped and is read in the shape each control needs: as text, as a finite number, as a
 * list or as a plain true. It keeps no state, so a control shows a change only after the parent
 * has passed the new value back.
 */
import { finiteOrNull } from '@shared/core/numbers';
import { answerList, answerText, type Question } from '@shared/surveys/form-schema';
import { useId } from 'react';
import { useTranslation } from 'react-i18next';
import { NumberInput } from '@/components/number-input';
import { Button, Input, Select, Switch, Textarea, UIcon } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { ratingChoices } from '../../lib/form-factories';
import { MAX_STARS, numericAnswerText, ratingMax, sliderScale } from '../../lib/question-values';

interface PreviewControlProps {
  question: Question;
  label: string;
  value: unknown;
  onChange: (value: unknown) => void;
}

export function PreviewControl({ question, label, value, onChange }: PreviewControlProps) {
  const { t } = useTranslation();
  // The browser lets radio buttons exclude one another by their shared name, so each control needs
  // a name no other one has.
  const group = useId();
  const text = answerText(value);
  // Values become strings because the native controls compare and report strings; a stored 1 is
  // matched against the text "1". A question without choices gives an empty list.
  const options = (question.choices ?? []).map((choice) => ({
    value: String(choice.value),
    label: choice.text,
  }));
  // Shared by the controls that report a change event with a text value. Those that hand over the
  // value itself, such as NumberInput, take onChange directly instead.
  const field = {
    'aria-label': label,
    value: text,
    onChange: ({ target }: { target: { value: string } }) => onChange(target.value),
  };

  switch (question.type) {
    case 'textarea':
    case 'richtext':
      return <Textarea rows={3} {...field} />;
    case 'number':
      return (
        <NumberInput
          step="any"
          aria-label={label}
          className="w-40"
          value={finiteOrNull(value)}
          onChange={onChange}
        />
      );
    case 'date':
      return <Input type="date" className="w-40" {...field} />;
    case 'dropdown':
      return <Select options={options} {...field} />;
    case 'autocomplete':
      return (
        <SearchableSelect aria-label={label} options={options} value={text} onChange={onChange} />
      );
    case 'radio':
      return options.map((option) => (
        <label key={option.value} className="flex h-6 items-center gap-2 self-start">
          <input
            type="radio"
            name={group}
            className="size-4 accent-accent"
            checked={option.value === text}
            onChange={() => onChange(option.value)}
          />
          {option.label}
        </label>
      ));
    case 'checkbox': {
      // Each tick sends a whole new list. A newly ticked value goes to the end, so the answer
      // keeps the order of ticking and not that of the choices: with "b" picked, ticking "a" gives
      // "b", "a".
      const picked = answerList(value);
      return options.map(({ value: each, label: name }) => (
        <Checkbox
          key={each}
          label={name}
          checked={picked.includes(each)}
          onChange={({ target }) =>
            onChange(target.checked ? [...picked, each] : picked.filter((other) => other !== each))
          }
        />
      ));
    }
    case 'rating': {
      // The scale ends at its own maximum or at min + MAX_STARS, whichever is lower. A click
      // stores the point's value unchanged, and the pressed chip is found by strict comparison, so
      // an answer of another type would press none.
      const min = question.rateMin ?? 1;
      return (
        <FilterChips>
          {ratingChoices(min, Math.min(ratingMax(question), min + MAX_STARS)).map((point) => (
            <FilterChip
              key={point.value}
              icon="star"
              pressed={point.value === value}
              onClick={() => onChange(point.value)}
            >
              {point.text}
            </FilterChip>
          ))}
        </FilterChips>
      );
    }
    case 'slider': {
      // The order of the props matters: the value after the two spreads replaces the one from
      // field, so an unanswered slider rests at its minimum while no answer is stored. An answer
      // of 0 is the text "0", which is not empty and therefore kept. Moving the slider stores
      // text, as field does elsewhere.
      const scale = sliderScale(question);
      return (
        <div className="figures flex items-center gap-3">
          <input
            type="range"
            {...scale}
            {...field}
            value={text || scale.min}
            className="w-64 accent-accent"
          />
          {numericAnswerText(value)}
        </div>
      );
    }
    case 'switch':
      // Only true itself switches it on; the text "true" or a 1 shows as off.
      return <Switch aria-label={label} checked={value === true} onCheckedChange={onChange} />;
    case 'file':
      // Disabled for good: the preview shows where a file would go but takes none.
      return (
        <Button variant="secondary" size="sm" disabled className="self-start">
          <UIcon name="attach" size={14} />
          {t('surveys.builder.media.upload')}
        </Button>
      );
    default:
      // Types without a case of their own get a one-line text field.
      return <Input {...field} />;
  }
}
