/** As if it had been typed: React overrides the setter of each field, and would not hear of the change. */
export function enterValue(field: HTMLInputElement, value: string): void {
  Reflect.set(HTMLInputElement.prototype, 'value', value, field);
  field.dispatchEvent(new Event('input', { bubbles: true }));
}
