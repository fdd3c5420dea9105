/** Answers in a batch of which nobody can tell whose they are, or that contradict each other. */
export class AmbiguousAnswers<Result> {
  constructor(
    /** Several items share them. */
    readonly answers: readonly Result[],
    /** It counts where all of them are about one item; still that may be done, as another one says. */
    readonly refusal?: Result,
    /** What was said to all items together. */
    readonly message = '',
  ) {}
}
