/*
 * Supplies the English and German texts of the calorie calculator, each entry being a pair with
 * English first. One group holds the title, field labels, result labels and buttons; the other
 * names the choices a user can select. The module augmentation at the end adds the object's exact
 * type to the catalogue's interface, so the keys are known to the type checker as well.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `satisfies` checks the shape without widening it, so `typeof words` below keeps each key. Both
 * languages must use the same placeholders, such as `{{min}}` and `{{max}}`. The percentages in
 * the goal labels are plain text and don't follow a change in the calculation.
 */
export const words = {
  nutrition: {
    calculator: {
      title: ['Calorie calculator', 'Kalorienrechner'],
      calculate: ['Calculate', 'Berechnen'],
      formula: ['Formula', 'Formel'],
      gender: ['Gender', 'Geschlecht'],
      age: ['Age', 'Alter'],
      weightKg: ['Weight', 'Gewicht'],
      heightCm: ['Height', 'Größe'],
      bodyFat: ['Body fat', 'Körperfett'],
      activity: ['Activity level', 'Aktivität'],
      goal: ['Goal', 'Ziel'],
      split: ['Macro split', 'Makroverteilung'],
      range: ['Enter {{min}} to {{max}}', 'Gib {{min}} bis {{max}} ein'],
      bmr: ['Basal metabolic rate', 'Grundumsatz'],
      tdee: ['Daily need', 'Tagesbedarf'],
      targetCalories: ['Target', 'Ziel'],
      apply: ['Apply', 'Übernehmen'],
    },
  },
  enums: {
    calorieCalculator: {
      mifflin: ['Mifflin-St Jeor', 'Mifflin-St Jeor'],
      harris: ['Harris-Benedict', 'Harris-Benedict'],
      katch: ['Katch-McArdle', 'Katch-McArdle'],
      female: ['Female', 'Weiblich'],
      male: ['Male', 'Männlich'],
      sedentary: ['Mostly seated', 'Überwiegend sitzend'],
      light: ['Light: 1–2 workouts a week', 'Leicht: 1–2 Trainings pro Woche'],
      moderate: ['Moderate: 3–5 workouts a week', 'Mittel: 3–5 Trainings pro Woche'],
      active: ['High: 6–7 workouts a week', 'Hoch: 6–7 Trainings pro Woche'],
      veryActive: ['Very high: physical work too', 'Sehr hoch: dazu körperliche Arbeit'],
      lose: ['Lose weight (−20%)', 'Abnehmen (−20 %)'],
      loseSlowly: ['Lose weight slowly (−10%)', 'Langsam abnehmen (−10 %)'],
      maintain: ['Maintain weight', 'Gewicht halten'],
      gainSlowly: ['Gain slowly (+10%)', 'Langsam zunehmen (+10 %)'],
      gain: ['Gain (+15%)', 'Zunehmen (+15 %)'],
      balanced: ['Balanced', 'Ausgewogen'],
      highProtein: ['High protein', 'Proteinreich'],
      highCarb: ['High carb', 'Kohlenhydratreich'],
      lowCarb: ['Low carb', 'Kohlenhydratarm'],
      keto: ['Keto', 'Keto'],
    },
  },
} satisfies Words;

/**
 * Declaration merging exists for types alone and adds nothing at run time.
 */
declare module '@/i18n/catalogue' {
  interface WordFiles {
    calorieCalculatorPanel: typeof words;
  }
}
