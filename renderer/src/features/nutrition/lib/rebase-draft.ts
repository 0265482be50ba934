import { changedFields } from '@/lib/changed-fields';
import { mergeItems } from '@/lib/merge-items';
import type { NutritionDraft } from './editor-draft';

type Data = Pick<NutritionDraft, 'days' | 'stored'>;

function rebaseData(own: Data, base: Data, latest: Data): Data {
  // Meals of an older format get new ids whenever they are read, so unchanged ones stay as they are.
  if (JSON.stringify(latest.stored) === JSON.stringify(base.stored)) return own;
  const edited = own.days.filter((day) => !base.days.includes(day));
  // An edit of a day that a colleague has removed brings the whole plan back, or it would be lost.
  if (!edited.every(({ key }) => latest.days.some((day) => day.key === key))) return own;
  const days = latest.days.map((day) => {
    const [change, before] = [edited, base.days].map((of) => of.find(({ key }) => key === day.key));
    if (!change || !before) return day;
    return {
      ...day,
      macros: { ...day.macros, ...changedFields(change.macros, before.macros) },
      meals: mergeItems(change.meals, before.meals, day.meals),
      isEdited: true,
    };
  });
  return { days, stored: latest.stored };
}

/** What `own` changed since `base`, on top of what a colleague has stored meanwhile. */
export const rebaseDraft = (
  own: NutritionDraft,
  base: NutritionDraft,
  latest: NutritionDraft,
): NutritionDraft => ({
  ...latest,
  ...changedFields(own, base),
  dayTemplates: mergeItems(own.dayTemplates, base.dayTemplates, latest.dayTemplates),
  ...rebaseData(own, base, latest),
});
