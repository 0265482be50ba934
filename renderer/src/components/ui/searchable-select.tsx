/*
 * Combines a trigger, a floating list and a filter field on top of that list. The typed term
 * narrows the options, the result is split into groups, and the groups are flattened again into
 * the entries that the list box moves through. A pick goes to the caller, who holds the value;
 * only the term is kept here. Closing the list clears the term and brings the focus back to the
 * trigger.
 */
import { useId, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { cn } from '@/lib/cn';
import { EmptyNote } from './empty-note';
import { Field, type FieldTexts, fieldAttributes, labelId } from './field';
import { ListOption, OptionList } from './option-list';
import {
  groupSearchableOptions,
  matchesSearchTerm,
  type SearchableSelectGroup,
  type SearchableSelectOption,
} from './searchable-options';
import { SelectTrigger } from './select-trigger';
import { UIcon } from './uicon';
import { comboboxAttributes, useListbox } from './use-listbox';

export type { SearchableSelectGroup, SearchableSelectOption };

export interface SearchableSelectProps extends FieldTexts {
  /**
   * Also the source of the label on the trigger, even when find supplies the entries of the list.
   */
  options: readonly SearchableSelectOption[];
  /**
   * Their order is the order of the headings. Without groups, all options stand in one block that
   * has no heading.
   */
  groups?: readonly SearchableSelectGroup[];
  /** Replaces the search through labels and hints. */
  find?: (term: string) => readonly SearchableSelectOption[];
  /**
   * A value that none of the options has shows the placeholder.
   */
  value: string | null | undefined;
  onChange: (value: string) => void;
  placeholder?: string;
  disabled?: boolean;
  id?: string;
  className?: string;
  'aria-label'?: string;
}

/** A choice among many: a select whose list has a filter and headings. */
export function SearchableSelect({
  options,
  groups,
  find,
  value,
  onChange,
  placeholder,
  disabled,
  id,
  label,
  error,
  hint,
  className,
  'aria-label': ariaLabel,
}: SearchableSelectProps) {
  const { t } = useTranslation();
  const ownId = useId();
  // The trigger, its label and its error text are tied together through this id, so there must be
  // one even if the caller gives none.
  const fieldId = id ?? ownId;
  const triggerRef = useRef<HTMLButtonElement>(null);
  // What stands in the filter field. It outlives a single opening of the list, hence the reset in
  // onClose.
  const [term, setTerm] = useState('');

  // An empty array from find means that nothing was found and does not fall back to the filter.
  // Its results are grouped like the others, and it is called with an empty term as well.
  const buckets = groupSearchableOptions(
    find?.(term) ?? options.filter((option) => matchesSearchTerm(option, term)),
    groups,
  );
  // Taken from the buckets, not from the options, so that the keys follow the order on screen.
  // With options x (group b) and y (group a) and the groups a, b, y gets index 0 and x index 1.
  // The rows look up their index by identity, so the buckets must hold the same objects as this
  // array.
  const entries = buckets.flatMap((bucket) => bucket.options);
  const list = useListbox({
    entries,
    value,
    disabled,
    anchorRef: triggerRef,
    inTextField: true,
    // The choice is not remembered here: unless the caller passes the new value back, the trigger
    // keeps showing the old one.
    onPick: (option) => onChange(option.value),
    onClose: () => {
      // Otherwise the next opening would start with the old term and a shortened list.
      setTerm('');
      // The focus was in the filter field while the list was open.
      triggerRef.current?.focus();
    },
  });
  const searchName = t('common.search');

  return (
    <Field id={fieldId} label={label} error={error} hint={hint}>
      <SelectTrigger
        {...fieldAttributes(fieldId, { error, hint })}
        ref={triggerRef}
        list={list}
        chosen={options.find((option) => option.value === value)?.label}
        placeholder={placeholder}
        aria-label={ariaLabel}
        disabled={disabled}
        className={cn('h-8', className)}
      />
      <OptionList
        list={list}
        aria-label={ariaLabel}
        aria-labelledby={labelId(fieldId)}
        maxHeight={320}
        head={
          <div className="sticky top-0 flex h-9 items-center gap-2 border-hairline border-b bg-floating px-2">
            <UIcon name="search" />
            <input
              {...comboboxAttributes(list)}
              type="text"
              // biome-ignore lint/a11y/noAutofocus: the user opens the list to type into it
              autoFocus
              value={term}
              placeholder={searchName}
              aria-label={searchName}
              onChange={(event) => {
                setTerm(event.target.value);
                // The text comes from the event, because the term of this render is still the one
                // before the keystroke.
                list.restart(event.target.value);
              }}
              onKeyDown={list.onKeyDown}
              className="min-w-0 flex-1 outline-none placeholder:text-foreground-subtle"
            />
          </div>
        }
      >
        {entries.length === 0 && (
          <EmptyNote className="px-2 py-1">{t('common.nothingFound')}</EmptyNote>
        )}
        {buckets.map((bucket) => (
          // biome-ignore lint/a11y/useSemanticElements: a list box knows groups, no field sets
          <div
            key={bucket.key}
            role="group"
            aria-label={bucket.label || undefined}
            className="not-first:mt-1"
          >
            {bucket.label && (
              <div
                aria-hidden
                className="flex h-6 items-center px-2 text-2xs text-foreground-muted"
              >
                {bucket.label}
              </div>
            )}
            {bucket.options.map((option) => (
              <ListOption
                key={option.value}
                list={list}
                index={entries.indexOf(option)}
                title={option.hint ? `${option.label} · ${option.hint}` : option.label}
                disabled={option.disabled}
              >
                {/* A space, since screen readers would join the two words. */}
                {option.label}{' '}
                {option.hint && (
                  <span className="ml-1 text-2xs text-foreground-muted">{option.hint}</span>
                )}
              </ListOption>
            ))}
          </div>
        ))}
      </OptionList>
    </Field>
  );
}
