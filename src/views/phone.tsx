import { t } from '#/base/i18n';
import { isValidPhoneWithPrefix, phoneAreaName } from '#/base/phone_areas';
import { currentBrand } from '#/base/settings';
import { state } from '#/state';
import { Field, ownPhoneArea, PhoneField } from '#/ui';

/** The phone number in a form, as the user types it. */
export class Phone {
  @state accessor area = ownPhoneArea();
  @state accessor typed = '';

  get number(): string {
    return this.typed.trim();
  }

  /** The phone number in the server's format. */
  get formatted(): string {
    return this.area === '+86' ? this.number : `${this.area}.${this.number}`;
  }

  /** The error message. Undefined if the number is valid. */
  get error(): string | undefined {
    if (!this.number) return t('请输入手机号码！');
    if (isValidPhoneWithPrefix(this.number, this.area)) return undefined;
    return t('请输入正确的') + t(phoneAreaName(this.area) ?? '') + t('手机号！');
  }
}

/**
 * The field for a phone number. In Korvan, all numbers are from mainland China. In Sorvi, the user also selects the
 * area code.
 */
export function PhoneNumber({ of: phone }: { readonly of: Phone }) {
  const hint = t('请输入手机号');
  const type = (typed: string) => (phone.typed = typed);
  if (currentBrand() === 'korvan')
    return <Field tall kind="phone" value={phone.typed} onInput={type} placeholder={hint} />;
  return (
    <PhoneField
      tall
      area={phone.area}
      number={phone.typed}
      onChange={(area, typed) => {
        phone.area = area;
        phone.typed = typed;
      }}
      placeholder={hint}
    />
  );
}
