import { groupBy } from '@shared/core/group-by';
import { parseJson, textOrNull } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { pressedOnce, RemoveButton } from '@/components/ui/remove-button';
import { copyText } from '@/lib/copy-text';
import { wordsWithin } from '@/lib/editors/words-in';
import { putWordsAway, useUnsavedWords } from '@/stores/unsaved-words';
import { BannerStrip } from './banner-strip';

/**
 * A whole form or plan is copied as its record, of which only the texts are readable. What else
 * begins with a brace, such as "{name}, well done", is what somebody has written.
 */
const readable = (words: string): string =>
  (words.startsWith('{') && wordsWithin(parseJson(words))) || words;

/** Words that can no longer be saved, until their author has copied them or put them away. */
export function UnsavedWordsBanner() {
  const { t, i18n } = useTranslation();
  const offers = useUnsavedWords();
  const lost = [...offers].flatMap(([words, { notices }]) =>
    notices.map((notice) => ({ words, notice })),
  );
  const strips = [...groupBy(lost, ({ notice }) => notice)].map(([notice, alike]) => {
    const texts = alike.map(({ words }) => words);
    const putAway = () => {
      for (const words of texts) putWordsAway(words, notice);
    };
    const copy = async () => {
      if (await copyText(texts.join('\n\n'))) putAway();
    };
    return (
      <BannerStrip
        key={notice}
        icon="alert-triangle"
        tone="warning"
        action={
          <>
            <Button ref={pressedOnce} variant="secondary" size="sm" onClick={() => void copy()}>
              {t('common.copy')}
            </Button>
            <RemoveButton icon="close" label={t('common.close')} onClick={putAway} />
          </>
        }
        details={texts.map((words) => (
          <p key={words} className="selectable wrap-anywhere mb-1 whitespace-break-spaces">
            {readable(words)}
          </p>
        ))}
      >
        {textOrNull(jsonRecord(notice)[i18n.language]) ??
          `${notice && `${notice}: `}${t('auth.unsavedTexts')}`}
      </BannerStrip>
    );
  });
  // However many there are, most of the window stays for the page.
  return <div className="max-h-[40vh] shrink-0 overflow-y-auto">{strips}</div>;
}
