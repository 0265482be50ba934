/*
 * Edits a replacement as raw JSON. The text lives here once something has been typed, while the
 * parent receives the parsed object, or null where the text holds none.
 */
import type { DayOverrideFeature } from '@shared/contracts/day-overrides';
import { isRecord } from '@shared/core/guards';
import { jsonValue } from '@shared/core/json-column';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Textarea } from '@/components/ui';
import { isReadableReplacePayload, replacePayloadPlaceholder } from '../lib/replace-payload';
import type { ReplacePickerProps } from './workout-replace-picker';

export function RawPayloadField(props: ReplacePickerProps & { feature: DayOverrideFeature }) {
  const { feature, value, onChange, disabled } = props;
  const { t } = useTranslation();
  const [typed, setTyped] = useState<string>();
  // Typed text wins over `value`. Typing `5` hands null to the parent, and without `typed` the
  // field would empty itself at that moment.
  const text = typed ?? (value ? JSON.stringify(value) : '');
  // An empty field is not reported as unreadable.
  const isUnreadable = text !== '' && !isReadableReplacePayload(feature, value);
  return (
    <Textarea
      className="font-mono"
      label={t('workouts.overrides.payload')}
      placeholder={replacePayloadPlaceholder(feature)}
      error={isUnreadable ? t('workouts.overrides.unreadable') : undefined}
      value={text}
      disabled={disabled}
      onChange={({ target }) => {
        const parsed = jsonValue(target.value);
        setTyped(target.value);
        onChange(isRecord(parsed) ? parsed : null);
      }}
    />
  );
}
