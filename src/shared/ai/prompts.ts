import { aiStarterPrompt } from './starter-prompts';
import { AI_PROMPT_NAMES, type AiPromptName } from './vocabulary';

const TITLES: Readonly<Record<AiPromptName, string>> = {
  connection_check: 'Verbindung prüfen',
  client_analysis: 'Klienten analysieren',
  weekly_review: 'Wochenrückblick',
  prepare_changes: 'Änderungen vorbereiten',
};

/** What an assistant offers to its user: the prompts that the AI page copies, too. */
export const aiPrompts = () =>
  AI_PROMPT_NAMES.map((name) => ({ name, title: TITLES[name], text: aiStarterPrompt(name) }));
