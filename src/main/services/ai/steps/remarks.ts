import type { Language } from '@shared/text/language';

/** What a card says beside its values, where these alone would mislead. In the order of `LANGUAGES`. */
const REMARKS = {
  inWorkout: ['is in the workout already', 'steht schon in der Einheit'],
  inPlan: ['there is one in the plan already', 'gibt es im Plan schon'],
  ownSets: ['keeps its own sets on', 'eigene Sätze bleiben am'],
  endsBefore: ['ends before the plan begins:', 'endet, bevor der Plan beginnt:'],
  offUntilThen: ['is switched off until then', 'ist bis dahin ausgeschaltet'],
  adjusted: ['adjusted days become', 'angepasste Tage werden zu'],
  notDue: ['not due then:', 'entfällt:'],
} as const;
export type Remark = keyof typeof REMARKS;

export const remark = (language: Language, name: Remark, ...about: readonly unknown[]): string => {
  const [en, de] = REMARKS[name];
  return `${language === 'de' ? de : en} ${about.join(', ')}`.trim();
};
