/*
 * Edits the choices of a question as two columns, labels on the left and values on the right. The
 * choices stay with the parent: each change builds a whole new list for onChange, and the next
 * render shows what comes back as a prop. Focusing a label stores the list as it stands and
 * whether this choice is being named, and label() reads both to decide if the value follows the
 * text.
 */
import type { Choice } from '@shared/surveys/form-schema';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, Input, UIcon } from '@/components/ui';
import { RemoveButton } from '@/components/ui/remove-button';
import { choiceValue, isUnnamed, relabelled, withNewChoice } from '../../lib/form-factories';

export function ChoicesEditor({
  choices,
  isInCondition,
  onChange,
}: {
  choices: readonly Choice[];
  /**
   * Asked with the value as a string, because a stored value need not be one.
   */
  isInCondition: (value: string) => boolean;
  onChange: (choices: readonly Choice[]) => void;
}) {
  const { t } = useTranslation();
  // Only the choice at this position is copied and merged; the others go into the new list by
  // reference.
  const change = (position: number, part: Partial<Choice>) =>
    onChange(
      choices.map((choice, index) => (index === position ? { ...choice, ...part } : choice)),
    );
  // While a choice is being named, its value follows; a condition that names it would be lost.
  const [named, setNamed] = useState<number | null>(null);
  const [before, setBefore] = useState(choices);
  // A colleague has removed one meanwhile: the others keep their own values.
  if (before.length !== choices.length) {
    // Setting state during render makes React render again at once. This must store the new list,
    // since equal lengths are what ends the loop. Adding or removing a choice here takes the same
    // path and ends the naming too.
    setBefore(choices);
    setNamed(null);
  }
  function label(position: number, text: string): void {
    const others = choices.filter((_, index) => index !== position);
    // With named at null no position matches, so relabelled handles the change. While naming, a
    // blank text makes the && yield an empty string, which spreads to nothing: emptying the label
    // leaves the last value in place.
    if (position !== named) onChange(relabelled(choices, before, position, text));
    else change(position, { text, ...(text.trim() && { value: choiceValue(text, others) }) });
  }
  // As strings, so a stored 1 and a typed "1" count as duplicates: 1, "1" and 2 give a set of two
  // against three values, and the alert shows. The list has been passed on by then; the alert
  // holds nothing back.
  const values = choices.map(({ value }) => String(value));
  const [labelName, valueName] = [
    t('surveys.builder.choiceLabelPlaceholder'),
    t('surveys.builder.choiceValuePlaceholder'),
  ];
  return (
    <fieldset className="flex min-w-0 flex-col gap-2">
      <legend className="mb-1 font-medium">{t('surveys.builder.choices')}</legend>
      <div className="flex gap-1">
        {/* All labels and a further one before the values: whoever types a list goes on with Tab. */}
        <div className="flex min-w-0 flex-1 flex-col gap-2">
          {[...choices.entries()].map(([index, choice]) => (
            <Input
              key={index}
              aria-label={`${labelName} ${index + 1}`}
              placeholder={labelName}
              value={choice.text ?? ''}
              onFocus={() => {
                setBefore(choices);
                // Decided once on focus and not at each keystroke, so the value goes on following
                // even when isUnnamed would answer differently after the first letter.
                setNamed(isUnnamed(choice) && !isInCondition(String(choice.value)) ? index : null);
              }}
              onChange={({ target }) => label(index, target.value)}
            />
          ))}
          <Button
            variant="ghost"
            size="sm"
            className="-ml-2 self-start"
            onClick={() => onChange(withNewChoice(choices))}
          >
            <UIcon name="plus" size={14} />
            {t('surveys.builder.addChoice')}
          </Button>
        </div>
        <div className="flex flex-col gap-2">
          {[...choices.entries()].map(([index, choice]) => (
            <div key={index} className="grid grid-cols-[96px_auto] items-center gap-1">
              <Input
                aria-label={`${valueName} ${index + 1}`}
                placeholder={valueName}
                className="font-mono text-2xs"
                value={choice.value}
                onChange={({ target }) => change(index, { value: target.value })}
              />
              <RemoveButton
                icon="close"
                label={t('common.remove')}
                onClick={() => onChange(choices.filter((_, other) => other !== index))}
              />
            </div>
          ))}
        </div>
      </div>
      {(new Set(values).size < values.length || values.includes('')) && (
        <p role="alert" className="text-2xs text-danger-ink">
          {t('surveys.builder.choiceValuesInvalid')}
        </p>
      )}
    </fieldset>
  );
}
