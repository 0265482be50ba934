/**
 * Catches typing mistakes only; whether an address exists is the server's business. As the `pattern`
 * of an email field, it also refuses what the browser would take: an address without a dot. A mail program copies some
 * with the signs around them.
 */
export const EMAIL_PATTERN = String.raw`[^\s@<>,;:]+@[^\s@<>,;:]+\.[^\s@<>,;:.]+`;

const WHOLE_ADDRESS = new RegExp(`^${EMAIL_PATTERN}$`);

export const isEmailAddress = (text: string): boolean => WHOLE_ADDRESS.test(text);
