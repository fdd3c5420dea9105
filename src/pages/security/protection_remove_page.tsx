/*
 * Draws the sheet on which the user lifts the operation protection, either by a biometric check or
 * by a form, as `logic.isBiometric` says. The server defines the rows of the form: `inCards`
 * groups them, `RemovalRow` draws a row as plain text or as an input, and `Aid` adds the control
 * that the row's `url` asks for. Typed text goes to `logic.typed` under the input's name, where
 * `submit` reads it.
 */
import type { RemovalField } from '#/api/security/removal';
import { t, tServer } from '#/base/i18n';
import type { InputKind } from '#/base/input_kinds';
import { page } from '#/navigation';
import {
  Button,
  Card,
  Column,
  CountDownButton,
  DialogFrame,
  Field,
  Footer,
  FormRow,
  Icon,
  ImgCaptcha,
  LoadFailed,
  Popup,
  SmsCodeButton,
  Spinner,
  Text,
} from '#/ui';
import { icFaceIdentify } from '#/ui/pictures';
import { ProtectionRemoveLogic } from './protection_remove_logic';

interface LogicProps {
  readonly logic: ProtectionRemoveLogic;
}

export default page(ProtectionRemoveLogic, function ProtectionRemovePage({ logic }) {
  // Closing with false tells the opener that the protection wasn't lifted here; the logic itself
  // closes with true after a success.
  const leave = () => logic.close(false);
  // The button for this appears only if `logic.appyz` is set, as `liftByFinger` does nothing
  // without it.
  const flip = () => (logic.isBiometric = !logic.isBiometric);
  return (
    <Popup variant="sheet" onMaskTap={leave}>
      <DialogFrame
        title={t('操作保护解除')}
        ground
        onClose={leave}
        start={
          logic.appyz && (
            <Button variant="link" onTap={flip}>
              {t('切换')}
            </Button>
          )
        }
        bottom={
          !logic.isBiometric && (
            <Footer>
              <Button wide onTap={() => logic.submit()}>
                {t('解除')}
              </Button>
            </Footer>
          )
        }
      >
        {logic.isBiometric ? <BiometricRemoval logic={logic} /> : <Form logic={logic} />}
      </DialogFrame>
    </Popup>
  );
});

const BiometricRemoval = ({ logic }: LogicProps) => (
  <Column align="center" padding={[80, 24]}>
    <Button variant="bare" onTap={() => logic.liftByFinger()}>
      <Column align="center" gap={24}>
        <Icon of={icFaceIdentify} size={60} />
        <Text>{t('点击进行生物识别')}</Text>
      </Column>
    </Button>
  </Column>
);

function Form({ logic }: LogicProps) {
  const { value: rows, failed, failure } = logic.form;
  // A failure replaces the form only if there are no rows, so a failed reload leaves the loaded
  // ones in place.
  if (failed && !rows) return <LoadFailed reason={failure?.message} onRetry={() => logic.form.refresh()} />;
  if (!rows) {
    return (
      <Column align="center" padding={[90, 0]}>
        <Spinner size={24} />
      </Column>
    );
  }
  return (
    <Column padding={[6, 0]}>
      {inCards(rows).map((card, place) => (
        <Card key={place}>
          {card.map((row) => (
            <RemovalRow key={row.name} row={row} logic={logic} />
          ))}
        </Card>
      ))}
    </Column>
  );
}

/** A row with one of these names starts a new card. */
const FIRST = ['您的问题', '认证手机号', 'MFA验证码'];

/**
 * Keeps the order of the rows. Rows named "A", "认证手机号", "B" become two cards: "A" alone, then the
 * other two. The names are compared before translation, as `FIRST` holds the untranslated ones.
 */
const inCards = (rows: readonly RemovalField[]): readonly (readonly RemovalField[])[] =>
  rows.reduce<RemovalField[][]>((cards, row) => {
    // The first row opens a card whatever its name is, so `cards.at(-1)` below always exists.
    if (cards.length === 0 || FIRST.includes(row.name)) cards.push([]);
    cards.at(-1)!.push(row);
    return cards;
  }, []);

interface RowProps extends LogicProps {
  readonly row: RemovalField;
}

/**
 * `val` has two roles: without an input it is the text shown, and with one it is both the
 * placeholder and the error for an empty field.
 */
function RemovalRow({ row, logic }: RowProps) {
  const { input } = row;
  const [name, val] = [tServer(row.name), tServer(row.val)];
  const aid = <Aid row={row} logic={logic} />;
  if (!input) {
    return (
      <FormRow label={name}>
        {val}
        {aid}
      </FormRow>
    );
  }
  const isCode = input === 'yzm' || input === 'lb_yzm';
  return (
    <FormRow
      label={name}
      error={logic.missing === input ? val : undefined}
      below={
        <Field
          value={logic.typed[input] ?? ''}
          onInput={(text) => logic.type(input, text)}
          placeholder={val}
          kind={kindOf(row)}
          maxLength={isCode ? 6 : Infinity}
          secret={input.includes('pass')}
          after={input === 'yzm' && aid}
        />
      }
    >
      {input !== 'yzm' && aid}
    </FormRow>
  );
}

/**
 * Returns the kind of an input, by the server's name for it. An input can be for a password, the code of an
 * authenticator or an SMS, a captcha, or a secret answer.
 */
function kindOf({ input, url }: RemovalField): InputKind {
  // The same test on 'pass' makes the field secret and keeps `submit` from trimming the text, so
  // change them together.
  if (input.includes('pass')) return 'password';
  if (input === 'yzm' || input === 'lb_yzm') return 'digits';
  return url?.type === 'capther' ? 'code' : 'text';
}

/** The control beside an input, if the server offers one: a link, a captcha picture, or a button that sends a code. */
function Aid({ row, logic }: RowProps) {
  const { input, url } = row;
  if (!url) return null;
  switch (url.type) {
    case 'tz':
    case 'api':
      return (
        <Button variant="link" onTap={() => logic.follow(url)}>
          {tServer(url.name)}
        </Button>
      );
    case 'capther':
      return <ImgCaptcha of={logic.picture} />;
    case 'yzm':
      // Here 'yzm' as an input name means an SMS code, for which the user chooses the channel
      // `by`. Another input, such as 'lb_yzm', gets the plain button, and `sendCode` then adds no
      // phone parameters.
      return input === 'yzm' ? (
        <SmsCodeButton onTap={(by) => logic.sendCode(row, by)} />
      ) : (
        <CountDownButton onTap={() => logic.sendCode(row)} />
      );
    default:
      return null;
  }
}
