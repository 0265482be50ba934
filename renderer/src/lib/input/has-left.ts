/**
 * For a field's `onBlur`, which a look into another window fires, too. The window then keeps its
 * active element: what is half typed there goes on afterwards.
 */
export const hasLeft = (field: Element): boolean => field !== document.activeElement;
