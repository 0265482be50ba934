/*
 * Holds the texts of the starter questionnaire, each as a pair of English and German. The nesting
 * spells the translation key, so the group is read as surveys.anamnese.starter. The names in that
 * group also form the type of the strings that the schema builder takes, so renaming one here
 * means renaming it there.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * These texts are copied into a form when it is created, so a later change here doesn't reach
 * forms that exist already. Some repeat facts of the schema and must change with it: the stress
 * hint names the slider's ends, 1 and 10, and the height and weight labels name the units in their
 * questions' answer keys, cm and kg.
 */
export const words = {
  surveys: {
    anamnese: {
      starter: {
        formTitle: ['Tell us about yourself', 'Erzähl uns von dir'],
        pageGoals: ['Goals', 'Ziele'],
        pageHealth: ['Health', 'Gesundheit'],
        pageLifestyle: ['Everyday life', 'Alltag'],
        pageBody: ['Body', 'Körper'],
        goals: ['What would you like to achieve?', 'Was möchtest du erreichen?'],
        goalsHint: ['In your own words, and by when.', 'In deinen Worten, und bis wann.'],
        experience: ['How much have you trained so far?', 'Wie viel hast du bisher trainiert?'],
        experienceBeginner: ['I am just starting', 'Ich fange gerade an'],
        experienceIntermediate: ['I have some experience', 'Ich habe etwas Erfahrung'],
        experienceAdvanced: ['I have trained for years', 'Ich trainiere seit Jahren'],
        availableDays: [
          'On how many days a week can you train?',
          'An wie vielen Tagen pro Woche kannst du trainieren?',
        ],
        complaints: ['Do you have pain or injuries?', 'Hast du Schmerzen oder Verletzungen?'],
        yes: ['Yes', 'Ja'],
        no: ['No', 'Nein'],
        complaintsDetail: ['Where, and since when?', 'Wo, und seit wann?'],
        conditions: ['Do you have any medical conditions?', 'Hast du Vorerkrankungen?'],
        conditionsHint: [
          'Such as high blood pressure, asthma or operations.',
          'Etwa Bluthochdruck, Asthma oder Operationen.',
        ],
        medication: ['Do you take medication?', 'Nimmst du Medikamente?'],
        medicationHint: ['Whatever you take regularly.', 'Alles, was du regelmäßig nimmst.'],
        sleep: ['How do you sleep?', 'Wie schläfst du?'],
        sleepHint: [
          'Hours per night, and how rested you feel.',
          'Stunden pro Nacht, und wie erholt du bist.',
        ],
        stress: ['How stressful is your everyday life?', 'Wie stressig ist dein Alltag?'],
        stressHint: ['1 is relaxed, 10 is at your limit.', '1 ist entspannt, 10 ist am Limit.'],
        nutrition: ['How do you eat?', 'Wie ernährst du dich?'],
        nutritionHint: [
          'A typical day, and anything you avoid.',
          'Ein typischer Tag, und worauf du verzichtest.',
        ],
        height: ['Height in cm', 'Größe in cm'],
        weight: ['Weight in kg', 'Gewicht in kg'],
      },
    },
  },
} satisfies Words;
