/*
 * The sidebar's own label, in English first and then German.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  team: { substitutions: ['Substitutions', 'Vertretungen'] },
} satisfies Words;
