import { AI_PROMPT_NAMES, type AiPromptName } from './vocabulary';
import { aiBrandText } from './working-instructions';

export interface AiPrompt {
  readonly name: AiPromptName;
  readonly title: string;
  readonly description: string;
  readonly text: string;
}

const PROMPTS: Readonly<Record<AiPromptName, Omit<AiPrompt, 'name'>>> = {
  connection_check: {
    title: 'Verbindung prüfen',
    description: 'Zeigt, welche Klienten und Datenbereiche freigegeben sind.',
    text: 'Prüfe die Verbindung zu Quorvandel. Nenne die freigegebenen Klienten, Verträge und Datenbereiche. Lies noch keine Klientendaten und bereite nichts vor.',
  },
  client_analysis: {
    title: 'Klienten analysieren',
    description: 'Wertet die freigegebenen Daten eines Klienten aus.',
    text: 'Analysiere einen Klienten in Quorvandel. Frage mich, wen ich meine, und lies dann das Dateninventar und alle relevanten Daten. Nenne Zeitraum, Zeitzone, Quellen und Lücken.',
  },
  weekly_review: {
    title: 'Wochenrückblick',
    description: 'Vergleicht die letzte Woche eines Klienten mit seinem Plan.',
    text: 'Erstelle in Quorvandel einen Rückblick auf die letzte volle Woche eines Klienten. Vergleiche Training, Ernährung, Gewohnheiten und Messwerte mit dem Plan. Nenne fehlende Daten und höchstens drei nächste Schritte.',
  },
  prepare_changes: {
    title: 'Änderungen vorbereiten',
    description: 'Bereitet Vorschläge vor, die du in Quorvandel bestätigst.',
    text: 'Bereite Änderungen für einen Klienten in Quorvandel vor. Frage mich, was sich ändern soll, lies den aktuellen Stand und das Schema der Aktion und lege mir den Vorschlag zur Freigabe vor. Prüfe danach den Status des Vorgangs.',
  },
};

export const aiPrompts = (): AiPrompt[] =>
  AI_PROMPT_NAMES.map((name) => ({
    name,
    title: PROMPTS[name].title,
    description: aiBrandText(PROMPTS[name].description),
    text: aiBrandText(PROMPTS[name].text),
  }));
