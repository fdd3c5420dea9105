/**
 * The answers to a request for several items, if they aren't clear. Either it isn't known which answer belongs to which
 * item, or the answers contradict each other.
 */
export class AmbiguousAnswers<Result> {
  constructor(
    /** The answers that can't be matched to single items. All items that they may belong to share this object. */
    readonly answers: readonly Result[],
    /**
     * The refusal, if all answers are about the same item and one of them is a refusal. The user sees this refusal. The
     * result is still unknown, because another answer says that the server has done the item.
     */
    readonly refusal?: Result,
    /** The general message of the reply. It doesn't belong to a single item. */
    readonly message = '',
  ) {}
}
