export interface SelectRefHandleOptions {
  /** The latest value, also one picked in this very turn. */
  getValue: () => string;
  /** Applies a value that the form library writes: a reset, new defaults. */
  setValue: (value: string) => void;
  name: () => string | undefined;
  focus: () => void;
  blur: () => void;
}

/** What a form library holds of a select, in place of a native element. */
export interface SelectRefHandle {
  readonly type: 'select-one';
  name: string | undefined;
  value: string;
  /** Always empty: form libraries look here for a choice made before the page was ready. */
  readonly options: readonly never[];
  focus(): void;
  blur(): void;
}

export function createSelectRefHandle(options: SelectRefHandleOptions): SelectRefHandle {
  return {
    type: 'select-one',
    options: [],
    get name() {
      return options.name();
    },
    // Form libraries write it while they register; the control's own name wins.
    set name(_ignored) {},
    get value() {
      return options.getValue();
    },
    // Registering again writes back what is there already, which must not undo a fresh pick.
    set value(next) {
      if (next !== options.getValue()) options.setValue(next);
    },
    focus: options.focus,
    blur: options.blur,
  };
}
