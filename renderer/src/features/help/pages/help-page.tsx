/*
 * Shows the help page: a searchable list of questions on the left, the tour launcher and contact
 * form beside it. The list starts from FAQ_META, which holds ids and no text, and builds a
 * translation key from each id. The query lives in the state of Questions alone, so typing
 * re-renders the list but neither the tour nor the form. Groups are worked out afresh on each
 * render, so they follow both the query and the language.
 */
import { containsWords } from '@shared/text/contains-text';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PageFrame } from '@/components/layout/page-frame';
import { SettingsGroup } from '@/components/settings-group';
import { NoticeState, SearchInput } from '@/components/ui';
import { CoachTourLauncher } from '../components/coach-tour-launcher';
import { ContactForm } from '../components/contact-form';
import { FAQ_META } from '../lib/faq';

export function HelpPage() {
  const { t } = useTranslation();
  return (
    <PageFrame title={t('nav.help')} subtitle={t('help.subtitle')} className="block pt-0">
      <div className="flex flex-wrap gap-x-12">
        <div className="min-w-0 max-w-160 flex-1 basis-100">
          <Questions />
        </div>
        <div className="w-85">
          <CoachTourLauncher />
          <ContactForm />
        </div>
      </div>
    </PageFrame>
  );
}

/**
 * Filters after translating, because the search has to run over the text the reader sees and not
 * over ids. Nested labels in an answer are already resolved by then, so the words of a quoted
 * button count too.
 */
function Questions() {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  // The category title is handed to the matcher with each entry, so a word from the title can help
  // to find the questions under it. The `searched` text takes part in the match but is never
  // rendered: “colour” is missing from the question on dark and light, yet stands in its
  // `searched` list.
  const groups = FAQ_META.flatMap(({ category, entries }) => {
    const title = t(`help.categories.${category}`);
    const matching = entries
      .map((entry) => ({
        question: t(`help.faq.${entry}.q`),
        answer: t(`help.faq.${entry}.a`),
        searched: t(`help.faq.${entry}.searched`),
      }))
      .filter((texts) => containsWords(query, title, ...Object.values(texts)));
    // flatMap unpacks the one-element array and drops the empty one, so a category without a match
    // loses its heading as well. When this happens to every category, `groups` is empty and the
    // notice appears. Titles and questions serve as React keys below, so titles must differ
    // between categories and questions within one.
    return matching.length > 0 ? [{ title, matching }] : [];
  });
  return (
    <>
      <SearchInput
        value={query}
        onChange={setQuery}
        placeholder={t('help.search')}
        className="mt-6 max-w-80"
      />
      {groups.map(({ title, matching }) => (
        <SettingsGroup key={title} title={title}>
          <dl>
            {matching.map(({ question, answer }) => (
              <div key={question} className="select-text py-2">
                <dt className="font-medium">{question}</dt>
                <dd className="text-foreground-muted">{answer}</dd>
              </div>
            ))}
          </dl>
        </SettingsGroup>
      ))}
      {groups.length === 0 && (
        <NoticeState icon="search" title={t('help.noMatch')} description={t('help.noMatchHint')} />
      )}
    </>
  );
}
