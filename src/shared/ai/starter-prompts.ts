/*
 * Builds the first instruction that a trainer can hand to an assistant, in German or English. A
 * prompt's name selects its wording, `aiBrandText` processes the text, and a given client is
 * appended as one line of JSON. The list for assistants runs through the same function with its
 * defaults, so both uses share one wording.
 */
import { aiBrandText } from './working-instructions';

export interface AiPromptClient {
  readonly name: string;
  readonly id: string;
  readonly contractId?: string | undefined;
}

type Wording = Readonly<Record<'de' | 'en', string>>;

/**
 * `satisfies` demands both languages and a title yet keeps the literal keys, from which the names
 * are derived: a new entry here joins the type and the lists by itself. Titles don't pass through
 * `aiBrandText`.
 */
const PROMPTS = {
  connection_check: {
    title: 'Verbindung prüfen',
    de: 'Prüfe deine Verbindung zu Quorvandel. Nenne die freigegebenen Klienten und Datenbereiche und was du damit tun kannst. Ändere nichts.',
    en: 'Check your connection to Quorvandel. List the granted clients and data domains and what you can do with them. Change nothing.',
  },
  client_analysis: {
    title: 'Klienten analysieren',
    de: 'Analysiere den Klienten in Quorvandel. Lies zuerst das Dateninventar, dann Ziele, Training, Ernährung und Messwerte. Nenne Zeitraum, Quellen und Lücken.',
    en: 'Analyse the client in Quorvandel. Read the data inventory first, then goals, training, nutrition and measurements. Name the period, the sources and the gaps.',
  },
  weekly_review: {
    title: 'Wochenrückblick',
    de: 'Erstelle in Quorvandel einen Rückblick auf die letzten sieben Tage des Klienten: Plan und Umsetzung, Auffälligkeiten, offene Fragen. Nur lesen, nichts ändern.',
    en: "Review the client's last seven days in Quorvandel: plan against actual, what stands out, open questions. Read only, change nothing.",
  },
  prepare_changes: {
    title: 'Änderungen vorbereiten',
    de: 'Frag mich, was sich für den Klienten ändern soll. Lies die betroffenen Daten und bereite genau diese Änderungen als Vorschlag vor. Ich bestätige sie in Quorvandel.',
    en: 'Ask me what should change for the client. Read the data concerned and prepare exactly those changes as a proposal. I will approve them in Quorvandel.',
  },
} satisfies Record<string, Wording & { readonly title: string }>;

export type AiPromptName = keyof typeof PROMPTS;
/**
 * `Object.keys` is typed as plain strings, hence the cast. The order is that of the entries above.
 */
export const AI_PROMPT_NAMES = Object.keys(PROMPTS) as readonly AiPromptName[];

const CLIENT: Wording = { de: 'Klient', en: 'Client' };

/** A first instruction for an assistant. The client is given as JSON, so a name is never one. */
export function aiStarterPrompt(
  name: AiPromptName,
  language = 'de',
  client?: AiPromptClient,
): string {
  // 'en' and 'en-GB' give English; any other value, such as 'fr' or an uppercase 'EN', gives
  // German.
  const wording = language.startsWith('en') ? 'en' : 'de';
  const prompt = aiBrandText(PROMPTS[name][wording]);
  if (!client) return prompt;
  // The fields are picked one by one, so further properties of the client stay out of the prompt.
  // Stringifying escapes quotes and line breaks, which keeps a name inside its string on one line,
  // and drops an undefined `contractId` altogether.
  const json = JSON.stringify({ name: client.name, id: client.id, contractId: client.contractId });
  return `${prompt}\n\n${CLIENT[wording]}: ${json}`;
}

/** What an assistant offers to its user: the prompts that the AI page copies, too. */
export const aiPrompts = () =>
  AI_PROMPT_NAMES.map((name) => ({
    name,
    title: PROMPTS[name].title,
    text: aiStarterPrompt(name),
  }));
