/** The digits of a hash in the shape of a random UUID. */
export const uuidFromHex = (digits: string): string =>
  digits.replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12}).*/, '$1-$2-4$3-a$4-$5');
