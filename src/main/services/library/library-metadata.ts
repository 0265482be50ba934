/*
 * Answers for one of two kinds of library: the distinct categories of the nutrition templates, or
 * the number of items in each requested supplement template. Either case leaves the other field
 * empty, so the result has one shape.
 */
import type {
  TemplateLibraryMetadata,
  TemplateLibraryMetadataQuery,
} from '@shared/library/template-folders';
import { z } from 'zod';
import type { MirrorReader } from '../persistence/reader/mirror-reader';

/** What a library's list shows beside its rows, without loading the templates' content. */
export function readTemplateLibraryMetadata(
  reader: MirrorReader,
  company_id: string,
  request: TemplateLibraryMetadataQuery,
): TemplateLibraryMetadata {
  if (request.kind === 'nutrition') {
    const rows = reader.aggregate({
      from: { nutrition_templates: { company_id } },
      sql: `SELECT DISTINCT category FROM nutrition_templates
        WHERE typeof(category) = 'text' AND category <> ''`,
      row: z.object({ category: z.string() }),
    });
    // The query sets no order. `localeCompare` puts accented names beside their base letters,
    // which SQLite's default comparison by bytes wouldn't.
    return {
      categories: rows.map(({ category }) => category).sort((a, b) => a.localeCompare(b)),
      itemCounts: {},
    };
  }
  const ids = { in: request.ids };
  const rows = reader.aggregate({
    from: {
      supplement_templates: { company_id, id: ids },
      supplement_template_items: { template_id: ids },
    },
    sql: `SELECT template_id, count(*) AS count FROM supplement_template_items
      WHERE template_id IN (SELECT id FROM supplement_templates) GROUP BY 1`,
    row: z.object({ template_id: z.string(), count: z.number() }),
  });
  // A template without items forms no group and has no key here. With 3 items in one template and
  // none in another, only the first appears, so a reader must take a missing key as zero.
  const itemCounts = Object.fromEntries(rows.map(({ template_id, count }) => [template_id, count]));
  return { categories: [], itemCounts };
}
