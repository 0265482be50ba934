/*
 * Fixes the categories of a client's note, their English and German labels, and the longest note
 * allowed.
 */
import { labelFrom, type TokenLabels } from '../text/token-labels';

/** A longer one couldn't be edited again. */
export const MAX_NOTE_LENGTH = 5000;

export const NOTE_CATEGORIES = ['General', 'Health', 'Session', 'Goal', 'Follow-up'] as const;

/**
 * `satisfies` turns a category without labels into a type error, yet keeps the literal types.
 */
export const NOTE_CATEGORY_LABELS = {
  General: ['General', 'Allgemein'],
  Health: ['Health', 'Gesundheit'],
  Session: ['Session', 'Einheit'],
  Goal: ['Goal', 'Ziel'],
  'Follow-up': ['Follow-up', 'Wiedervorlage'],
} as const satisfies TokenLabels & Record<(typeof NOTE_CATEGORIES)[number], unknown>;

export const noteCategoryLabel = labelFrom(NOTE_CATEGORY_LABELS);
