import { useRef, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { phoneAreaList } from '#/base/phone_areas';
import { currentBrand } from '#/base/settings';
import { Button } from '../basic/button';
import { Switch } from '../basic/checkbox';
import { Icon } from '../basic/icon';
import { Menu } from '../dialog/menu';
import { iconDropDown, iconEyeOff, iconEyeOn } from '../pictures';
import { Field, type FieldProps } from '../text/field';
import css from './account_fields.module.css';

/** Where most users of the brand are. */
export const ownPhoneArea = (): string => (currentBrand() === 'korvan' ? '+86' : '+852');

interface PhoneAreaProps {
  /** An area code such as "+86". */
  readonly value: string;
  readonly onChoose: (code: string) => unknown;
}

/** The area code of a telephone number, to choose another. */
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

interface PhoneFieldProps extends Omit<FieldProps, 'value' | 'onInput' | 'kind' | 'before'> {
  readonly area: string;
  readonly number: string;
  readonly onChange: (area: string, number: string) => unknown;
}

export const PhoneField = ({ area, number, onChange, ...field }: PhoneFieldProps) => (
  <Field
    {...field}
    kind="phone"
    value={number}
    onInput={(typed) => onChange(area, typed)}
    before={<PhoneArea value={area} onChoose={(code) => onChange(code, number)} />}
  />
);

/** Hides what is typed, until the user wants to see it. */
export function PasswordField({ after, ...field }: Omit<FieldProps, 'secret' | 'kind'>) {
  const [shown, setShown] = useState(false);
  return (
    <Field
      {...field}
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
  /** The device remembers a password: the field shows that there is one, and typing begins anew. */
  readonly remembered: boolean;
  /** Takes the code of an authenticator in place of the password. */
  readonly isMfa: boolean;
  readonly onSwitch: (isMfa: boolean) => void;
  readonly onEnter?: () => unknown;
}

const DOT = '•';

/** One field for either proof of an account. */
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
        key={isMfa} // a keyboard changes only for another field
        autoFocus={typing.current}
        tall
        kind={isMfa ? 'digits' : 'address'}
        maxLength={isMfa ? 6 : 32}
        placeholder={isMfa ? t('请输入MFA动态码') : t('请输入密码')}
        secret={!isMfa && (!shown || remembered)}
        value={remembered ? DOT.repeat(8) : value}
        onInput={(text) => onInput(remembered ? text.replaceAll(DOT, '') : text)}
        enter="done"
        onEnter={onEnter}
        after={
          <>
            {!isMfa && <Eye shown={shown && !remembered} onTap={() => remembered || setShown(!shown)} />}
            {/* A tap leaves the keyboard where it is. */}
            <span onMouseDown={(event) => event.preventDefault()}>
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
