/*
 * Country names for the food market, keyed by lower-case country code.
 */
import type { Words } from '../catalogue';

export const settings = {
  foodMarket: {
    de: ['Germany', 'Deutschland'],
    cy: ['Cyprus', 'Zypern'],
    ch: ['Switzerland', 'Schweiz'],
  },
} satisfies Words;
