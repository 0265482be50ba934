/*
 * Checks in English and German that five delete questions each contain the whole recycled notice,
 * with the same name filled in, so that rewording the notice in one place only fails here.
 */
import { expect, it } from 'vitest';
import { i18n } from '@/i18n';

it.each(['en', 'de'])(
  'says before a delete who can bring the record back (%s)',
  async (language) => {
    await i18n.changeLanguage(language);
    const name = 'Push day';
    const bin = i18n.t('common.recycled', { name });
    expect(bin).toContain(name);
    const questions = [
      i18n.t('workouts.templateList.deleteMessage', { name }),
      i18n.t('nutrition.list.deleteMessage', { name }),
      i18n.t('supplements.list.deleteMessage', { name }),
      i18n.t('surveys.list.deleteMessage', { name }),
      i18n.t('surveys.panel.deleteMessage', { name }),
    ];
    for (const question of questions) expect(question).toContain(bin);
  },
);
