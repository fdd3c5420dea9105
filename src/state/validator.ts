import { derived, state } from './state';

/** The text that says what is wrong, or nothing. */
type Rule = () => string | false | undefined;

/**
 * What a form asks of its fields, in the order in which the user is told:
 *
 *     readonly rules = new Validator({
 *       name: () => !this.name && t('请输入姓名'),
 *       phone: () => !isPhone(this.phone) && t('手机号码格式错误'),
 *     });
 */
export class Validator<Field extends string> {
  /** What was wrong when the form was last checked. */
  @state private accessor marked: readonly Field[] = [];

  constructor(private readonly rules: Readonly<Record<Field, Rule>>) {}

  @derived private get errors(): ReadonlyMap<Field, string> {
    const fields = Object.keys(this.rules) as Field[];
    return new Map(
      fields.flatMap((field) => [[field, this.rules[field]() || ''] as const]).filter(([, text]) => text),
    );
  }

  /** Answers the first text, for a toast before anything is sent; from now on each wrong field shows its own. */
  validate(): string | undefined {
    this.marked = [...this.errors.keys()];
    return this.errors.values().next().value;
  }

  /** For a field that is judged while it is typed into, as prices are: it shows its fault without a check. */
  touch(field: Field): void {
    if (!this.marked.includes(field)) this.marked = [...this.marked, field];
  }

  /** For a form that asks for something else from now on. */
  reset(): void {
    this.marked = [];
  }

  /** What a field shows below it after a check, until it is right. */
  error(field: Field): string | undefined {
    return this.marked.includes(field) ? this.errors.get(field) : undefined;
  }
}
