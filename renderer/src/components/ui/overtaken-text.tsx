/*
 * Lets the user settle a field whose stored text changed while they were typing: it shows the
 * stored text and hands the choice back through two callbacks, without keeping state of its own.
 */
import { useTranslation } from 'react-i18next';
import type { OtherVersion } from '@/lib/overtaken-text';
import { Button } from './button';

/** Shown within the paragraph of a field's error. */
export function OvertakenText({ stored, onKeepOwn, onTakeStored }: OtherVersion) {
  const { t } = useTranslation();
  const choice = (label: string, choose: () => void) => (
    <Button type="button" variant="secondary" size="sm" onClick={choose}>
      {label}
    </Button>
  );
  // Spans throughout, because a paragraph can't contain a `div`. A stored empty text shows a word
  // in its place.
  return (
    <span className="flex flex-col items-start gap-2">
      <span role="status">{t('overtaken.notice')}</span>
      <span className="selectable max-h-40 overflow-y-auto whitespace-break-spaces break-words text-foreground text-xs">
        {stored || t('overtaken.emptied')}
      </span>
      <span className="flex flex-wrap gap-2">
        {choice(t('overtaken.keepOwn'), onKeepOwn)}
        {choice(t('overtaken.takeStored'), onTakeStored)}
      </span>
    </span>
  );
}
