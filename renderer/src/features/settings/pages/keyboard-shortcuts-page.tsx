/*
 * Lists the default shortcuts by category and narrows the list while the user types. Each render
 * filters the fixed list by the query, groups what is left and draws one block per category, so a
 * category without a match disappears. If nothing matches, a notice repeats the query. The query
 * is the page's sole state.
 */
import { groupBy } from '@shared/core/group-by';
import { containsText } from '@shared/text/contains-text';
import { Fragment, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SettingsGroup } from '@/components/settings-group';
import { NoticeState, SearchInput } from '@/components/ui';
import { SettingsPage } from '../components/settings-page';
import { DEFAULT_SHORTCUTS } from '../lib/default-shortcuts';

export function KeyboardShortcutsPage() {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  // The search covers the translated action name, so it depends on the language, and the keys
  // joined by spaces: ['Ctrl', 'K'] is searched as 'Ctrl K', though the page draws a plus sign
  // between the caps.
  const matching = DEFAULT_SHORTCUTS.filter(({ actionKey, keys }) =>
    containsText(query, t(actionKey), keys.join(' ')),
  );
  return (
    <SettingsPage
      section="keyboard"
      title={t('settings.keyboard.title')}
      subtitle={t('settings.keyboard.subtitle')}
    >
      <SearchInput
        value={query}
        onChange={setQuery}
        placeholder={t('settings.keyboard.searchPlaceholder')}
        className="mt-4 max-w-80"
      />
      {[...groupBy(matching, ({ categoryKey }) => categoryKey)].map(([categoryKey, shortcuts]) => (
        <SettingsGroup key={categoryKey} title={t(categoryKey)}>
          <ul>
            {shortcuts.map(({ id, actionKey, keys }) => (
              <li key={id} className="flex h-8 items-center justify-between gap-6">
                {t(actionKey)}
                <KeyCaps keys={keys} />
              </li>
            ))}
          </ul>
        </SettingsGroup>
      ))}
      {matching.length === 0 && (
        <NoticeState icon="search" title={t('settings.keyboard.noMatch', { query })} />
      )}
      <p className="pt-6 text-2xs text-foreground-subtle">{t('settings.keyboard.tip')}</p>
    </SettingsPage>
  );
}

/**
 * Puts a plus sign before each cap but the first. The key's text is also its React key, so one
 * shortcut must not list the same key twice.
 */
const KeyCaps = ({ keys }: { keys: readonly string[] }) => (
  <span className="flex items-center gap-1 text-2xs text-foreground-subtle">
    {keys.map((key, index) => (
      <Fragment key={key}>
        {index > 0 && '+'}
        <kbd className="grid h-5 min-w-5 place-items-center rounded-[4px] border border-hairline bg-surface-2 px-1 font-sans text-foreground">
          {key}
        </kbd>
      </Fragment>
    ))}
  </span>
);
