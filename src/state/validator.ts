import { derived, state } from './state';

/** Returns the error text. Any other result means that the field is valid. */
type Rule = () => string | false | undefined;

/**
 * The rules for the fields of a form. The order matters, because the toast shows only the first error.
 *
 *     readonly rules = new Validator({
 *       name: () => !this.name && t('请输入姓名'),
 *       phone: () => !isPhone(this.phone) && t('手机号码格式错误'),
 *     });
 */
export class Validator<Field extends string> {
  /** The fields that show an error as long as they are invalid. */
  @state private accessor marked: readonly Field[] = [];

  constructor(private readonly rules: Readonly<Record<Field, Rule>>) {}

  @derived private get errors(): ReadonlyMap<Field, string> {
    const fields = Object.keys(this.rules) as Field[];
    return new Map(
      fields.flatMap((field) => [[field, this.rules[field]() || ''] as const]).filter(([, text]) => text),
    );
  }

  /**
   * Returns the first error text, or undefined if all fields are valid. Call this before sending, and show the text as
   * a toast. From then on, each invalid field also shows its own error.
   */
  validate(): string | undefined {
    this.marked = [...this.errors.keys()];
    return this.errors.values().next().value;
  }

  /**
   * Shows the error of this field at once, without a call of `validate`. For fields that are checked while the user
   * types, such as prices.
   */
  touch(field: Field): void {
    if (!this.marked.includes(field)) this.marked = [...this.marked, field];
  }

  /** Hides all errors, for example because the form now has other fields. */
  reset(): void {
    this.marked = [];
  }

  /** The error text below a field. Undefined before `validate` is called, and when the field is valid. */
  error(field: Field): string | undefined {
    return this.marked.includes(field) ? this.errors.get(field) : undefined;
  }
}
