/*
 * Two-letter weekday names, English before German, keyed by three-letter English abbreviations.
 */
import type { Words } from '../catalogue';

export const habits = {
  weekdayShort: {
    mon: ['Mo', 'Mo'],
    tue: ['Tu', 'Di'],
    wed: ['We', 'Mi'],
    thu: ['Th', 'Do'],
    fri: ['Fr', 'Fr'],
    sat: ['Sa', 'Sa'],
    sun: ['Su', 'So'],
  },
} satisfies Words;
