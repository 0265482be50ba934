import {
  type Answers,
  type ElementNode,
  type FormSchema,
  flattenPanels,
  isAnswerable,
} from './form-schema';
import { conditionHolds } from './survey-expression';

/** Which pages and questions of one form were shown to somebody who gave these answers. */
export class SurveyEvaluation {
  readonly visibleAnswerKeys = new Set<string>();
  readonly hiddenAnswerKeys = new Set<string>();
  readonly #hiddenPages = new Set<number>();
  readonly #hiddenElements = new WeakSet<ElementNode>();
  readonly #counted: Record<string, unknown>;

  static of(schema: FormSchema | null | undefined, answers: Answers | null): SurveyEvaluation {
    return new SurveyEvaluation(schema, answers);
  }

  private constructor(schema: FormSchema | null | undefined, answers: Answers | null) {
    this.#counted = { ...answers };
    for (const [index, page] of (schema?.pages ?? []).entries()) {
      const isPageShown = this.holds(page.visibleIf, true);
      if (!isPageShown) this.#hiddenPages.add(index);
      for (const element of flattenPanels(page.elements)) {
        const isShown = isPageShown && this.holds(element.visibleIf, true);
        if (!isShown) this.#hiddenElements.add(element);
        if (!isAnswerable(element.type)) continue;
        (isShown ? this.visibleAnswerKeys : this.hiddenAnswerKeys).add(element.name);
        // A leftover answer to a skipped question must not open that question's follow-ups.
        if (!isShown) delete this.#counted[element.name];
      }
    }
  }

  /** Evaluates a condition against the answers to the questions that were asked. */
  holds(condition: string | undefined, fallback: boolean): boolean {
    return conditionHolds(condition, this.#counted, fallback);
  }

  isPageVisible(pageIndex: number): boolean {
    return !this.#hiddenPages.has(pageIndex);
  }

  isVisible(element: ElementNode): boolean {
    return !this.#hiddenElements.has(element);
  }

  wasNotAsked(name: string): boolean {
    return this.hiddenAnswerKeys.has(name);
  }
}
