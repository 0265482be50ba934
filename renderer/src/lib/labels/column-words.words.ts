import type { Words } from '@/i18n/catalogue';

/** Columns that no form and no list has a label for. */
export const words = {
  columns: {
    created: ['Created', 'Erstellt'],
    createdBy: ['Created by', 'Erstellt von'],
    changed: ['Changed', 'Geändert'],
    deleted: ['Deleted', 'Gelöscht'],
    signed: ['Signed', 'Unterschrieben'],
    autoRenew: ['Automatic renewal', 'Automatische Verlängerung'],
    content: ['Content', 'Inhalt'],
    order: ['Order', 'Reihenfolge'],
    icon: ['Icon', 'Symbol'],
    food: ['Food', 'Lebensmittel'],
    scheduledFor: ['Scheduled for', 'Geplant für'],
    startValue: ['Start value', 'Startwert'],
    currentValue: ['Current value', 'Aktueller Wert'],
    periodLength: ['Length in days', 'Länge in Tagen'],
    durationSeconds: ['Duration in seconds', 'Dauer in Sekunden'],
    distanceMetres: ['Distance in metres', 'Distanz in Metern'],
    elevationGain: ['Elevation gain in metres', 'Höhenmeter'],
    activeEnergy: ['Active energy in kcal', 'Aktive Energie in kcal'],
    averageHeartRate: ['Average heart rate in bpm', 'Mittlere Herzfrequenz in bpm'],
    hasRoute: ['Route recorded', 'Route aufgezeichnet'],
    /** What accompanies a record without being on any screen. */
    details: ['Further details', 'Weitere Angaben'],
  },
} satisfies Words;
