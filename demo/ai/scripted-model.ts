/*
 * Stands in for a language model by choosing a generator from the user's last message and running
 * it up to the first round of tool calls that has no results yet. It then returns those calls, or
 * the final text if the script has ended. Since all progress is worked out from the messages,
 * scripts must yield the same rounds on each replay.
 */
import { randomUUID } from 'node:crypto';
import type { AiCompletion, AiCompletionMessage } from '@shared/ai/chat-completion';
import { asRecord, parseJson } from '@shared/core/guards';
import { answerQuestion } from './answer-question';
import { proposeNutritionPlan, proposeWorkoutPlan } from './propose-plans';
import type { Say, Script } from './script';

/**
 * The word boundary stands only in front, so a stem such as "erstell" also matches "erstelle".
 */
const IS_REQUEST =
  /\b(create|make|prepare|build|write|draft|new|erstell|bereite|mach|schreib|neue)/i;
const ABOUT_FOOD = /nutrition|meal|diet|ernährung|mahlzeit|essen/i;
const ABOUT_TRAINING = /workout|training/i;

/**
 * Food is tried before training, so a request that names both gets a nutrition plan. A request
 * about neither is answered like a question.
 */
function scriptFor(instruction: string, say: Say): Script {
  if (IS_REQUEST.test(instruction)) {
    if (ABOUT_FOOD.test(instruction)) return proposeNutritionPlan(say);
    if (ABOUT_TRAINING.test(instruction)) return proposeWorkoutPlan(say);
  }
  return answerQuestion(instruction, say);
}

/**
 * Simulates a language model. Like one, it keeps nothing between requests: it replays its script
 * over the tool results of this turn and takes the next step.
 */
export function scriptedReply(
  messages: readonly AiCompletionMessage[],
  hasTools: boolean,
  language: string,
): AiCompletion {
  const say: Say = (english, german) => (language.startsWith('de') ? german : english);
  const notice = say(
    'This is a demonstration: a script answers, not a language model.',
    'Dies ist eine Demonstration: Es antwortet ein Skript, kein Sprachmodell.',
  );
  const answer = (text: string) => ({ text: `${text}\n\n*${notice}*`, toolCalls: [] });
  if (!hasTools) {
    return answer(
      say(
        'Open a client, then ask me about their data or for a nutrition or workout plan.',
        'Öffne einen Klienten und frag mich dann nach seinen Daten oder nach einem Ernährungs- oder Trainingsplan.',
      ),
    );
  }

  const turn = messages.slice(messages.findLastIndex(({ role }) => role === 'user'));
  const results = turn
    .filter(({ role }) => role === 'tool')
    .map(({ text }) => asRecord(parseJson(text)));
  // One failed result anywhere in the turn ends it with the tool's message, before the script is
  // replayed.
  const refused = results.find(({ status }) => status !== 'ok');
  if (refused) {
    const reason = asRecord(refused.error).message;
    return answer(`${say('That did not work:', 'Das hat nicht geklappt:')}\n\n> ${reason}`);
  }

  const script = scriptFor(turn[0]?.text ?? '', say);
  let step = script.next([]);
  // Each pass hands the script as many results as it asked for, in order and without looking at
  // call ids. For a nutrition plan with four results, three feed the searches and one the
  // preparation, and the loop stops at the request to apply.
  while (!step.done && results.length > 0) {
    step = script.next(results.splice(0, step.value.length).map(({ data }) => asRecord(data)));
  }
  if (step.done) return answer(step.value);
  const toolCalls = step.value.map(([name, args]) => ({ id: randomUUID(), name, arguments: args }));
  return { text: '', toolCalls };
}
