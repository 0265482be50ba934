import { type Ref, useId, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { labelId } from './field';
import { ListOption, OptionList } from './option-list';
import { createSelectRefHandle, type SelectRefHandle } from './select-handle';
import { SelectTrigger } from './select-trigger';
import { useListbox } from './use-listbox';

export interface SelectOption {
  value: string;
  label: string;
  /** Distinguishes entries with the same label, in the tooltip. */
  title?: string;
}

/** The event of a native select, as far as its readers look. */
export interface SelectInputEvent {
  type?: string;
  target: { value: string; name: string; type: string };
}

export interface SelectControlProps {
  options: readonly SelectOption[];
  value?: string | undefined;
  defaultValue?: string | undefined;
  // Methods, so that handlers of a native select's events fit as well.
  onChange?(event: SelectInputEvent): void;
  onBlur?(event: SelectInputEvent): void;
  name?: string | undefined;
  id?: string | undefined;
  placeholder?: string | undefined;
  disabled?: boolean | undefined;
  autoFocus?: boolean | undefined;
  className?: string | undefined;
  /** For the form library, which treats it like a native element. */
  ref?: Ref<SelectRefHandle> | undefined;
  'aria-label'?: string | undefined;
  'aria-labelledby'?: string | undefined;
  'aria-invalid'?: boolean | undefined;
  'aria-describedby'?: string | undefined;
}

/** Trigger and list of every select without a filter. */
export function SelectControl({
  options,
  value,
  defaultValue = '',
  onChange,
  onBlur,
  name = '',
  id,
  placeholder,
  disabled,
  className,
  ref,
  ...attributes
}: SelectControlProps) {
  const ownId = useId();
  const triggerId = id ?? ownId;
  const triggerRef = useRef<HTMLButtonElement>(null);
  const [ownValue, setOwnValue] = useState(defaultValue);
  const shown = value ?? ownValue;

  // Form libraries read a pick through the handle before anything is re-rendered.
  const cell = useRef(shown);
  const latestName = useRef(name);
  useLayoutEffect(() => {
    cell.current = shown;
    latestName.current = name;
  });
  const write = (next: string) => {
    cell.current = next;
    setOwnValue(next);
  };
  const [handle] = useState(() =>
    createSelectRefHandle({
      getValue: () => cell.current,
      // A form that has no value for the field writes none.
      setValue: (next) => write(next ?? ''),
      name: () => latestName.current,
      focus: () => triggerRef.current?.focus(),
      blur: () => triggerRef.current?.blur(),
    }),
  );
  useImperativeHandle(ref, () => handle, [handle]);

  const event = (type: string): SelectInputEvent => ({
    type,
    target: { value: cell.current, name, type: handle.type },
  });
  const list = useListbox({
    entries: options,
    value: shown,
    disabled,
    anchorRef: triggerRef,
    onPick: (option) => {
      write(option.value);
      onChange?.(event('change'));
    },
  });

  return (
    <>
      <SelectTrigger
        {...attributes}
        ref={triggerRef}
        id={triggerId}
        list={list}
        chosen={options.find((option) => option.value === shown)?.label}
        placeholder={placeholder}
        disabled={disabled}
        onBlur={() => onBlur?.(event('blur'))}
        className={className}
      />
      <OptionList
        list={list}
        aria-label={attributes['aria-label']}
        aria-labelledby={attributes['aria-labelledby'] ?? labelId(triggerId)}
      >
        {options.map((option, index) => (
          <ListOption
            key={option.value}
            list={list}
            index={index}
            title={option.title ? `${option.label} · ${option.title}` : option.label}
          >
            {option.label}
          </ListOption>
        ))}
      </OptionList>
    </>
  );
}
