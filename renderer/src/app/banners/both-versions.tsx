/*
 * Lays out the differences between two versions of a row as a table, the user's own value before
 * the latest stored one. Each difference carries a path, which is used twice: placeText turns it
 * into the words that head the line, and fieldOf into the name under which valueText formats both
 * values.
 */
import type { Difference, PathStep } from '@shared/core/document-differences';
import { joinFacts } from '@shared/text/join-facts';
import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { NO_VALUE } from '@/lib/format';
import { memberLabel } from '@/lib/labels/document-words';
import { storedValueText } from '@/lib/labels/stored-value';

/**
 * Further differences are only counted, in the caption below the table.
 */
const SHOWN = 8;

/** "Satz 2 · Gewicht". An item with a name needs no word for what it is. */
function placeText(t: TFunction, path: readonly PathStep[]): string {
  // Steps that yield null add nothing to the joined text.
  const words = path.map((step, index) => {
    if ('item' in step) {
      // A number means little alone, so it borrows the label of the list just before it, as in
      // "Satz 2". An item identified by text, or one that doesn't directly follow a field, stands
      // as it is.
      const list = path[index - 1];
      const isCounted = typeof step.item === 'number' && list && 'field' in list;
      return isCounted ? `${memberLabel(t, list.field)} ${step.item}` : `${step.item}`;
    }
    const next = path[index + 1];
    // A list leaves its word to the item after it, and the outermost column is left out when the
    // path goes deeper. As the only step it stays, since nothing else would name the place.
    return next && ('item' in next || index === 0) ? null : memberLabel(t, step.field);
  });
  return joinFacts(...words);
}

/**
 * For a path of one step, field is table and column, such as "tasks.status".
 */
function valueText(t: TFunction, field: string, value: unknown): string {
  // A value that has no text of its own is at least reported as being there.
  if (!Array.isArray(value)) return storedValueText(t, field, value) ?? t('sync.unsent.there');
  // Lists are written item by item, nested ones too. An empty list joins to an empty string and so
  // gets the sign for no value.
  return value.map((item) => valueText(t, field, item)).join(', ') || NO_VALUE;
}

/** The column as the enumerations know it. A member of a document isn't among them. */
const fieldOf = (table: string, path: readonly PathStep[]): string =>
  path.map((step) => ('field' in step ? `${table}.${step.field}` : '')).join('');

/** What the user had written beside what somebody else has stored. */
export function BothVersions({
  table,
  differences,
}: {
  table: string;
  differences: readonly Difference[];
}) {
  const { t } = useTranslation();
  // Ten differences leave 2 for the caption; with eight or fewer this is zero or negative and
  // there is no caption.
  const left = differences.length - SHOWN;
  return (
    <table className="mt-1 w-full table-fixed text-left text-2xs">
      <thead className="text-foreground-subtle">
        <tr>
          <td />
          <th scope="col" className="font-normal">
            {t('sync.unsent.mine')}
          </th>
          <th scope="col" className="font-normal">
            {t('sync.unsent.theirs')}
          </th>
        </tr>
      </thead>
      <tbody>
        {differences.slice(0, SHOWN).map(({ path, own, latest }) => (
          <tr key={JSON.stringify(path)} className="align-top">
            <th scope="row" className="wrap-anywhere pr-3 font-normal text-foreground-muted">
              {placeText(t, path)}
            </th>
            <td className="wrap-anywhere whitespace-break-spaces pr-3">
              {valueText(t, fieldOf(table, path), own)}
            </td>
            <td className="wrap-anywhere whitespace-break-spaces">
              {valueText(t, fieldOf(table, path), latest)}
            </td>
          </tr>
        ))}
      </tbody>
      {left > 0 && (
        <caption className="caption-bottom text-left">
          {t('sync.unsent.more', { count: left })}
        </caption>
      )}
    </table>
  );
}
