import { isUuid } from '@shared/core/guards';
import { containsText } from '@shared/text/contains-text';

export interface SearchableSelectOption {
  value: string;
  label: string;
  /** Key of the group it belongs to. */
  group?: string;
  /** Muted text beside the label; searched as well. */
  hint?: string;
  /** Shown, but not to be picked. */
  disabled?: boolean;
}

export interface SearchableSelectGroup {
  key: string;
  label: string;
}

export interface SearchableBucket extends SearchableSelectGroup {
  options: SearchableSelectOption[];
}

/** A key such as `joint_pain` can be searched for; "be" is in the random id of every tenth client. */
export const matchesSearchTerm = (
  { label, value, hint }: SearchableSelectOption,
  term: string,
): boolean => containsText(term, label, isUuid(value) ? '' : value, hint);

/** The options under their groups, in the groups' order; what has no known group comes last. */
export function groupSearchableOptions(
  options: readonly SearchableSelectOption[],
  groups: readonly SearchableSelectGroup[] = [],
): SearchableBucket[] {
  const known = new Set(groups.map(({ key }) => key));
  const buckets = groups.map(({ key, label }) => ({
    key,
    label,
    options: options.filter((option) => option.group === key),
  }));
  const rest = options.filter((option) => option.group === undefined || !known.has(option.group));
  return [...buckets, { key: '', label: '', options: rest }].filter(
    (bucket) => bucket.options.length > 0,
  );
}
