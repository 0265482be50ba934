/*
 * Offers the nutrition templates for choosing one, with a search. The selection belongs to the
 * caller, while the search text lives here and feeds the query whose templates become the items.
 */
import { type ComponentProps, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TemplateChoice } from '@/components/library/template-choice';
import { Badge } from '@/components/ui';
import { enumLabel } from '@/lib/enum-label';
import { useNutritionTemplates } from '../../hooks/use-nutrition-templates';

export function TemplateList(
  choice: Pick<ComponentProps<typeof TemplateChoice>, 'selectedId' | 'onSelect'>,
) {
  const { t } = useTranslation();
  // Starts as null, which queries like an empty text. The untrimmed text goes back to
  // TemplateChoice, so a space typed between two words isn't lost; only the query gets it trimmed.
  const [search, setSearch] = useState<string | null>(null);
  const query = useNutritionTemplates(search?.trim() ?? '', { followNavigation: false });
  return (
    <TemplateChoice
      {...choice}
      icon="carrot"
      table="nutritionTemplates"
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
      onSearch={setSearch}
    />
  );
}
