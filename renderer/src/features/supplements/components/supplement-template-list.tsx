/*
 * Lets the user search the supplement templates and choose one. The selection belongs to the
 * caller; only the search text lives here.
 */
import { type ComponentProps, useState } from 'react';
import { TemplateChoice } from '@/components/library/template-choice';
import { useSupplementTemplates } from '../hooks/use-supplement-templates';

export function SupplementTemplateList(
  choice: Pick<ComponentProps<typeof TemplateChoice>, 'selectedId' | 'onSelect'>,
) {
  // Null and an empty text are different values for TemplateChoice, but both query with ''.
  const [search, setSearch] = useState<string | null>(null);
  const query = useSupplementTemplates(search?.trim() ?? '', { followNavigation: false });
  return (
    <TemplateChoice
      {...choice}
      icon="flask"
      table="supplementTemplates"
      items={query.templates}
      query={query}
      search={search}
      onSearch={setSearch}
    />
  );
}
