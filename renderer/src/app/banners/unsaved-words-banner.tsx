import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { GlyphButton } from '@/components/ui/glyph-button';
import { copyText } from '@/lib/copy-text';
import { putWordsAway, useUnsavedWords } from '@/stores/unsaved-words';
import { BannerStrip } from './banner-strip';

/** Words that can no longer be saved, until their author has copied each or put it away. */
export function UnsavedWordsBanner() {
  const { t } = useTranslation();
  const offers = [...useUnsavedWords()];
  if (offers.length === 0) return null;
  const copy = async (words: string) => {
    if (await copyText(words)) putWordsAway(words);
  };
  return (
    <div className="max-h-60 shrink-0 overflow-y-auto">
      {offers.map(([words, { notice }]) => (
        <BannerStrip
          key={words}
          icon="alert-triangle"
          tone="warning"
          action={
            <>
              <Button variant="secondary" size="sm" onClick={() => void copy(words)}>
                {t('common.copy')}
              </Button>
              <GlyphButton
                icon="close"
                label={t('common.close')}
                onClick={() => putWordsAway(words)}
              />
            </>
          }
          // Of a whole plan there is only the record, which nobody reads in a message.
          details={
            !words.startsWith('{') && <p className="wrap-anywhere whitespace-pre-wrap">{words}</p>
          }
        >
          {notice || t('auth.unsavedTexts')}
        </BannerStrip>
      ))}
    </div>
  );
}
