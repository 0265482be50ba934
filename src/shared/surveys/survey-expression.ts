/*
 * Turns the text of a condition into a function from answers to true or false. A pattern cuts the
 * text into tokens, and a recursive descent parser builds nested closures from them, one method
 * per level of precedence. Syntax errors surface while parsing, before any answers are needed, and
 * `parseCondition` turns them into null. Two helpers skip the parser and pick the keys or
 * comparisons out of the text by pattern alone.
 */
import {
  type Answers,
  answerList,
  answerNumber,
  answerText,
  answerTo,
  isUnanswered,
} from './form-schema';

/*
 * Conditions such as `{injury} = true and not ({age} < 18 or {goals} contains 'race')`.
 * They are parsed, never run as code.
 */

export type Condition = (answers: Answers) => boolean;
type Operand = (answers: Answers) => unknown;
type Comparator = (left: unknown, right: unknown) => boolean;

/**
 * The final `\S` makes a token of any other character, so that the parser rejects it; otherwise
 * `match` would silently skip it.
 */
const TOKEN = /\{[^{}]+\}|'[^']*'|"[^"]*"|-?\d+(?:\.\d+)?|[!<>]=|[a-z]+|\S/gi;

/** Quoted texts are matched to skip the braces in them. */
const COMPARISON =
  /'[^']*'|"[^"]*"|\{[^{}]+\}(?:\s*(?:[!<>]?=|[<>]|contains\b)\s*(?:'[^']*'|"[^"]*"|-?\d+(?:\.\d+)?))?/gi;

/**
 * The right side decides: against a number the answer is read as one, so `4,5` equals 4.5, and
 * against anything else the texts are compared.
 */
const equals: Comparator = (left, right) =>
  typeof right === 'number' ? answerNumber(left) === right : answerText(left) === answerText(right);

/**
 * A side that can't be read as a number makes the comparison false, whichever way it points.
 */
const ordered =
  (holds: (left: number, right: number) => boolean): Comparator =>
  (left, right) => {
    const [a, b] = [answerNumber(left), answerNumber(right)];
    return a !== null && b !== null && holds(a, b);
  };

/**
 * Keys are in lower case to match `#peek`. For a list, `contains` looks for a whole entry, so `mo`
 * is found in `['mo', 'tu']` but `m` isn't; in a text any part will do.
 */
const COMPARATORS = new Map<string, Comparator>([
  ['=', equals],
  ['!=', (left, right) => !equals(left, right)],
  ['<', ordered((a, b) => a < b)],
  ['<=', ordered((a, b) => a <= b)],
  ['>', ordered((a, b) => a > b)],
  ['>=', ordered((a, b) => a >= b)],
  [
    'contains',
    (left, right) =>
      Array.isArray(left)
        ? answerList(left).some((each) => equals(each, right))
        : answerText(left).includes(answerText(right)),
  ],
]);

/**
 * `or` binds loosest, then `and`, then `not`: `true or true and false` is read as `true or (true
 * and false)`. The position only moves forward, so an instance parses its tokens once.
 */
class Parser {
  #position = 0;

  constructor(private readonly tokens: readonly string[]) {}

  whole(): Condition {
    const condition = this.#either();
    // Without this check a valid beginning would be enough, and `{age} = 30; alert(1)` would pass
    // as `{age} = 30`.
    if (this.#position < this.tokens.length) throw new SyntaxError('Unexpected token');
    return condition;
  }

  #either(): Condition {
    const parts = [this.#both()];
    while (this.#take('or')) parts.push(this.#both());
    return (answers) => parts.some((part) => part(answers));
  }

  #both(): Condition {
    const parts = [this.#single()];
    while (this.#take('and')) parts.push(this.#single());
    return (answers) => parts.every((part) => part(answers));
  }

  #single(): Condition {
    if (this.#take('not')) {
      // Negates just the next comparison or bracket: `not {age} = 30 or {age} = 30` is true for
      // 30.
      const negated = this.#single();
      return (answers) => !negated(answers);
    }
    if (!this.#take('(')) return this.#comparison();
    const inner = this.#either();
    if (!this.#take(')')) throw new SyntaxError('Unclosed bracket');
    return inner;
  }

  #comparison(): Condition {
    const left = this.#operand();
    const operator = this.#peek();
    const compare = COMPARATORS.get(operator);
    // An operand on its own holds if its value is truthy. The token after it isn't consumed, so it
    // is left to the callers, or to `whole` to reject.
    if (!compare) return (answers) => Boolean(left(answers));
    this.#position += 1;
    const right = this.#operand();
    return (answers) => {
      const [a, b] = [left(answers), right(answers)];
      // With an unanswered side only `!=` holds; even `{blank} = ''` is false for a blank answer.
      return a === undefined || b === undefined ? operator === '!=' : compare(a, b);
    };
  }

  /** An unanswered question evaluates to undefined. */
  #operand(): Operand {
    if (this.#take('true')) return () => true;
    if (this.#take('false')) return () => false;
    // Past the last token this gives an empty string, which fits none of the patterns below and
    // throws, as in `{age} =`.
    const token = this.tokens[this.#position++] ?? '';
    const inside = token.slice(1, -1);
    // Needs a second character, because the quote of an unclosed text arrives as a token of its
    // own and must not count as a value.
    if (/^['"]./s.test(token)) return () => inside;
    if (/^-?\d/.test(token)) return () => Number(token);
    if (!/^\{./s.test(token)) throw new SyntaxError('Expected a value');
    return (answers) => {
      const answer = answerTo(answers, inside.trim());
      return isUnanswered(answer) ? undefined : answer;
    };
  }

  #peek(): string {
    // Lowering the case here lets `NOT` and `Contains` work. The empty string at the end matches
    // no keyword or operator.
    return this.tokens[this.#position]?.toLowerCase() ?? '';
  }

  #take(word: string): boolean {
    const isNext = this.#peek() === word;
    if (isNext) this.#position += 1;
    return isNext;
  }
}

/** The keys of the questions that a condition refers to. */
export const keysInCondition = (text: string): string[] =>
  (text.match(TOKEN) ?? [])
    .filter((token) => /^\{./s.test(token))
    .map((token) => token.slice(1, -1).trim());

/** Each of those questions with what its answer is compared to, as in `{age} < 18`. */
export const comparisonsIn = (text: string): string[] =>
  (text.match(COMPARISON) ?? []).filter((part) => part.startsWith('{'));

/** Null for a text that isn't a condition. */
export function parseCondition(text: string): Condition | null {
  try {
    return new Parser(text.match(TOKEN) ?? []).whole();
  } catch {
    return null;
  }
}

/** A blank or unreadable condition yields `fallback`. */
export const conditionHolds = (text: string | undefined, answers: Answers, fallback: boolean) =>
  (text ? parseCondition(text)?.(answers) : undefined) ?? fallback;
