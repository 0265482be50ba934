/** What a metric is, in two sentences per language; keys without one need no text. */
export const METRIC_EXPLAINERS: Readonly<Record<string, readonly [de: string, en: string]>> = {
  'health.steps': [
    'Alle Schritte des Tages, gezählt von Handy oder Uhr. Zählen beide, gilt die größere Zahl.',
    'All steps of the day, counted by phone or watch. When both count, the larger number counts.',
  ],
  'health.resting_hr_bpm': [
    'Der Puls in völliger Ruhe, meist in der Nacht gemessen. Entscheidend ist die Abweichung vom eigenen üblichen Bereich.',
    'The pulse at complete rest, mostly measured at night. What counts is the distance from the person’s own usual range.',
  ],
  'health.hrv_rmssd_ms': [
    'Wie stark der Abstand zwischen zwei Herzschlägen schwankt. Vergleichbar ist der Wert nur mit früheren Werten derselben Person.',
    'How much the time between two heartbeats varies. The value can only be compared with earlier values of the same person.',
  ],
  'health.hrv_sdnn_ms': [
    'Wie stark die Abstände der Herzschläge über eine längere Messung streuen. Mit RMSSD-Werten lässt sich das nicht vergleichen.',
    'How widely the times between heartbeats spread over a longer measurement. It cannot be compared with RMSSD values.',
  ],
  'health.vo2_max': [
    'Wie viel Sauerstoff der Körper unter voller Belastung aufnehmen kann. Uhren schätzen den Wert aus Puls und Tempo.',
    'How much oxygen the body can take up at full effort. Watches estimate the value from pulse and pace.',
  ],
  'health.spo2_pct': [
    'Der Anteil des Bluts, der gerade Sauerstoff trägt. Einzelne niedrige Werte entstehen oft durch einen schlechten Sitz der Uhr.',
    'The share of the blood that carries oxygen right now. Single low values often come from a loose watch.',
  ],
  'health.respiratory_rate': [
    'Atemzüge pro Minute im Schlaf. Der Wert bleibt bei gesunden Menschen von Nacht zu Nacht fast gleich.',
    'Breaths per minute during sleep. In healthy people the value hardly changes from night to night.',
  ],
  'health.body_weight': [
    'Das Gewicht auf der Waage. Von Tag zu Tag schwankt es durch Wasser und Essen, deshalb zählt der Verlauf über Wochen.',
    'The weight on the scale. Water and food move it from day to day, so the trend over weeks is what counts.',
  ],
  'health.body_fat_pct': [
    'Der Anteil von Fett am Körpergewicht. Waagen und Zangen messen unterschiedlich, vergleiche nur Werte derselben Methode.',
    'The share of fat in the body weight. Scales and callipers measure differently, so compare values of one method only.',
  ],
  'health.sleep_asleep_min': [
    'Die Zeit, die in der Nacht wirklich geschlafen wurde. Eine Nacht zählt zu dem Tag, an dem sie endet.',
    'The time actually slept in the night. A night belongs to the day on which it ends.',
  ],
  'health.sleep_deep_min': [
    'Die Schlafphase, in der sich der Körper am stärksten erholt. Sie liegt vor allem in der ersten Nachthälfte.',
    'The phase of sleep in which the body recovers most. It lies mainly in the first half of the night.',
  ],
  'health.sleep_rem_min': [
    'Die Schlafphase mit den lebhaftesten Träumen. Sie wird zum Morgen hin länger.',
    'The phase of sleep with the most vivid dreams. It grows longer towards the morning.',
  ],
  'health.blood_pressure_systolic': [
    'Der Druck in den Gefäßen, während das Herz pumpt, und der Druck dazwischen. Beide Werte gehören zu derselben Messung.',
    'The pressure in the vessels while the heart pumps, and the pressure in between. Both values belong to one measurement.',
  ],
  'health.recovery_score': [
    'Wie erholt der Körper nach Schlaf, Puls und Belastung wirkt. Der Wert wird berechnet und nicht gemessen.',
    'How rested the body seems by sleep, pulse and load. The value is computed, not measured.',
  ],
};
