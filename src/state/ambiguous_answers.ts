/** Answers to a batch request that can't be matched to single items, or that contradict each other. */
export class AmbiguousAnswers<Result> {
  constructor(
    /** The answers can be about several items. */
    readonly answers: readonly Result[],
    /**
     * Set if all answers are about one item and one of them is a refusal. The user sees this refusal. The result is still
     * unknown, because another answer says that the server has done the item.
     */
    readonly refusal?: Result,
    /** The message of the reply that is about all items together. */
    readonly message = '',
  ) {}
}
