import { useRef, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { normalizePhone } from '#/base/input_kinds';
import { phoneAreaList } from '#/base/phone_areas';
import { currentBrand } from '#/base/settings';
import { Button } from '../basic/button';
import { Switch } from '../basic/checkbox';
import { Icon } from '../basic/icon';
import { Menu } from '../dialog/menu';
import { iconDropDown, iconEyeOff, iconEyeOn } from '../pictures';
import { Field, type FieldProps } from '../text/field';
import css from './account_fields.module.css';

/** Returns the default area code, which most users of the brand have. */
export const ownPhoneArea = (): string => (currentBrand() === 'korvan' ? '+86' : '+852');

interface PhoneAreaProps {
  /** The area code, for example "+86". */
  readonly value: string;
  readonly onChoose: (code: string) => unknown;
}

/** Shows the area code of a phone number. A tap opens a menu with all area codes. */
export const PhoneArea = ({ value, onChoose }: PhoneAreaProps) => (
  <Menu
    label={t('区号')}
    choices={phoneAreaList.map(({ code, name }) => ({ value: code, label: `${t(name)} ${code}` }))}
    onChoose={onChoose}
  >
    <span class={css.area}>
      {value}
      <Icon of={iconDropDown} size={12} color="var(--hint)" />
    </span>
  </Menu>
);

interface PhoneFieldProps extends Omit<FieldProps, 'value' | 'onInput' | 'kind' | 'area' | 'before'> {
  readonly area: string;
  readonly number: string;
  readonly onChange: (area: string, number: string) => unknown;
}

export const PhoneField = ({ area, number, onChange, ...field }: PhoneFieldProps) => (
  <Field
    {...field}
    kind="phone"
    area={area}
    value={number}
    onInput={(typed) => onChange(area, typed)}
    before={<PhoneArea value={area} onChoose={(code) => onChange(code, normalizePhone(number, code))} />}
  />
);

interface PasswordFieldProps extends Omit<FieldProps, 'secret' | 'kind'> {
  /**
   * The kind of secret, by default `password`. `code` is for other secrets, such as the key of an authenticator
   * account.
   */
  readonly kind?: 'password' | 'code';
}

/** A password field with a button that shows or hides the password. */
export function PasswordField({ kind = 'password', after, ...field }: PasswordFieldProps) {
  const [shown, setShown] = useState(false);
  return (
    <Field
      {...field}
      kind={kind}
      secret={!shown}
      after={
        <>
          <Eye shown={shown} onTap={() => setShown(!shown)} />
          {after}
        </>
      }
    />
  );
}

const Eye = ({ shown, onTap }: { readonly shown: boolean; readonly onTap: () => void }) => (
  <Button variant="bare" label={shown ? t('隐藏密码') : t('显示密码')} onTap={onTap}>
    <Icon of={shown ? iconEyeOn : iconEyeOff} color="var(--content)" />
  </Button>
);

interface PasswordOrCodeInputProps {
  readonly value: string;
  readonly onInput: (text: string) => void;
  /**
   * Whether the device has a saved password. The field then shows dots instead of the password. Typed text replaces the
   * saved password.
   */
  readonly remembered: boolean;
  /** Whether the field takes the code of an authenticator app instead of the password. */
  readonly isMfa: boolean;
  readonly onSwitch: (isMfa: boolean) => void;
  readonly onEnter?: () => unknown;
}

const DOT = '•';

/** A field for the password or for the code of an authenticator app. A switch changes between the two. */
export function PasswordOrCodeInput({
  value,
  onInput,
  remembered,
  isMfa,
  onSwitch,
  onEnter,
}: PasswordOrCodeInputProps) {
  const [shown, setShown] = useState(false);
  const box = useRef<HTMLDivElement>(null);
  const typing = useRef(false);
  const change = () => {
    typing.current = box.current!.querySelector('input') === document.activeElement;
    onSwitch(!isMfa);
  };
  return (
    <div ref={box} class={css.either}>
      <Field
        key={isMfa} // creates a new field: phones don't change the keyboard of an existing field
        autoFocus={typing.current}
        tall
        kind={isMfa ? 'digits' : 'password'}
        maxLength={isMfa ? 6 : 32}
        placeholder={isMfa ? t('请输入MFA动态码') : t('请输入密码')}
        secret={!isMfa && (!shown || remembered)}
        value={remembered ? DOT.repeat(8) : value}
        onInput={(text) => onInput(remembered ? text.replaceAll(DOT, '') : text)}
        onEnter={onEnter}
        after={
          <>
            {!isMfa && <Eye shown={shown && !remembered} onTap={() => remembered || setShown(!shown)} />}
            {/* Keeps the focus in the field, so that a tap on the switch doesn't close the keyboard. */}
            <span class={css.either} onMouseDown={(event) => event.preventDefault()}>
              <Switch
                checked={isMfa}
                onTap={change}
                label={t('MFA动态码')}
                size={[70, 30]}
                texts={{ on: 'MFA', off: 'PWD' }}
              />
            </span>
          </>
        }
      />
    </div>
  );
}
