import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TemplateChoice } from '@/components/library/template-choice';
import { Badge, EmptyState } from '@/components/ui';
import { enumLabel } from '@/lib/enum-label';
import { useNutritionTemplates } from '../../hooks/use-nutrition-templates';

export function TemplateList(choice: {
  selectedId: string | null;
  onSelect: (id: string) => void;
}) {
  const { t } = useTranslation();
  const [search, setSearch] = useState<string | null>(null);
  const query = useNutritionTemplates(search?.trim() ?? '', { followNavigation: false });
  return (
    <TemplateChoice
      table="nutritionTemplates"
      {...choice}
      label={t('nutrition.plan.templates')}
      items={query.templates.map((item) => ({
        ...item,
        description: (
          <>
            {item.category && (
              <Badge className="mr-2">{enumLabel(t, 'nutritionCategory', item.category)}</Badge>
            )}
            {item.description}
          </>
        ),
      }))}
      query={query}
      search={search}
      searchPlaceholder={t('nutrition.plan.searchTemplates')}
      onSearch={setSearch}
      empty={
        <EmptyState
          icon="carrot"
          title={t('nutrition.plan.noTemplates')}
          description={t(
            search ? 'nutrition.plan.noTemplatesSearch' : 'nutrition.plan.createTemplateFirst',
          )}
        />
      }
    />
  );
}
