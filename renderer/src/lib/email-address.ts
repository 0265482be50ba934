/** Catches typing mistakes only; whether an address exists is the server's business. */
export const isEmailAddress = (text: string): boolean => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text);
