/*
 * Draws a tab's icon and label in the centre of the page, then a translated note, the raw tab type
 * and, if there are any, the parameters as indented JSON. It works from the tab alone, and empty
 * `params` leave out the whole block.
 */
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui/uicon';
import { type Tab, tabLabel } from '@/lib/tabs/tab';
import { tabIcon } from '@/lib/tabs/tab-types';

/** A placeholder for a page that this build doesn't have. */
export function TabPlaceholder({ tab }: { tab: Tab }) {
  const { t } = useTranslation();
  return (
    <div className="flex h-full flex-col items-center justify-center gap-3 text-foreground-muted">
      <UIcon name={tabIcon(tab.type)} size={48} />
      <h1 className="font-semibold text-base text-foreground">{tabLabel(tab)}</h1>
      <p className="text-center">
        {t('shell.placeholder.notImplemented')}
        <br />
        {t('shell.placeholder.tabType')} <code className="selectable">{tab.type}</code>
      </p>
      {Object.keys(tab.params).length > 0 && (
        <pre className="selectable text-2xs">{JSON.stringify(tab.params, null, 2)}</pre>
      )}
    </div>
  );
}
