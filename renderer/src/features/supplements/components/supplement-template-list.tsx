import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TemplateChoice } from '@/components/library/template-choice';
import { EmptyState } from '@/components/ui';
import { useSupplementTemplates } from '../hooks/use-supplement-templates';

export function SupplementTemplateList(choice: {
  selectedId: string | null;
  onSelect: (id: string) => void;
}) {
  const { t } = useTranslation();
  const [search, setSearch] = useState<string | null>(null);
  const query = useSupplementTemplates(search?.trim() ?? '', { followNavigation: false });
  return (
    <TemplateChoice
      table="supplementTemplates"
      {...choice}
      label={t('supplements.list.title')}
      items={query.templates}
      query={query}
      search={search}
      searchPlaceholder={t('supplements.plan.searchTemplates')}
      onSearch={setSearch}
      empty={
        <EmptyState
          icon="flask"
          title={t('supplements.plan.noTemplates')}
          description={t(
            search ? 'supplements.plan.noTemplatesSearch' : 'supplements.plan.createTemplateFirst',
          )}
        />
      }
    />
  );
}
