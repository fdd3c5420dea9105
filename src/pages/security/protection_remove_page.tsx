import type { RemovalField } from '#/api/security/removal';
import { hkString, t } from '#/base/texts';
import { page } from '#/navigation';
import {
  Bottom,
  Button,
  Card,
  Column,
  CountDownButton,
  Field,
  FormRow,
  Frame,
  ImgCaptcha,
  LoadFailed,
  Over,
  Picture,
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
  const leave = () => logic.close(false);
  const flip = () => (logic.isBiometric = !logic.isBiometric);
  return (
    <Over look="sheet" onOutside={leave}>
      <Frame
        title={t('操作保护解除')}
        ground
        onClose={leave}
        start={
          logic.appyz && (
            <Button look="link" onTap={flip}>
              {t('切换')}
            </Button>
          )
        }
        bottom={
          !logic.isBiometric && (
            <Bottom>
              <Button wide onTap={() => logic.submit()}>
                {t('解除')}
              </Button>
            </Bottom>
          )
        }
      >
        {logic.isBiometric ? <BiometricRemoval logic={logic} /> : <Form logic={logic} />}
      </Frame>
    </Over>
  );
});

const BiometricRemoval = ({ logic }: LogicProps) => (
  <Column align="center" pad={[80, 24]}>
    <Button look="bare" onTap={() => logic.liftByFinger()}>
      <Column align="center" gap={24}>
        <Picture of={icFaceIdentify} size={60} />
        <Text>{t('点击进行生物识别')}</Text>
      </Column>
    </Button>
  </Column>
);

function Form({ logic }: LogicProps) {
  const { value: rows, failed } = logic.form;
  if (failed && !rows) return <LoadFailed onRetry={() => logic.form.refresh()} />;
  if (!rows) {
    return (
      <Column align="center" pad={[90, 0]}>
        <Spinner size={24} />
      </Column>
    );
  }
  return (
    <Column pad={[6, 0]}>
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

/** Each of these names begins a card of its own. */
const FIRST = ['您的问题', '认证手机号', 'MFA验证码'];

const inCards = (rows: readonly RemovalField[]): readonly (readonly RemovalField[])[] =>
  rows.reduce<RemovalField[][]>((cards, row) => {
    if (cards.length === 0 || FIRST.includes(row.name)) cards.push([]);
    cards.at(-1)!.push(row);
    return cards;
  }, []);

interface RowProps extends LogicProps {
  readonly row: RemovalField;
}

function RemovalRow({ row, logic }: RowProps) {
  const { input } = row;
  const [name, val] = [hkString(row.name), hkString(row.val)];
  const aid = <Aid row={row} logic={logic} />;
  if (!input) {
    return (
      <FormRow name={name}>
        {val}
        {aid}
      </FormRow>
    );
  }
  const isCode = input === 'yzm' || input === 'lb_yzm';
  return (
    <FormRow
      name={name}
      wrong={logic.missing === input ? val : undefined}
      below={
        <Field
          value={logic.typed[input] ?? ''}
          onInput={(text) => logic.type(input, text)}
          hint={val}
          kind={isCode ? 'digits' : 'text'}
          max={isCode ? 6 : Infinity}
          secret={input.includes('pass')}
          after={input === 'yzm' && aid}
        />
      }
    >
      {input !== 'yzm' && aid}
    </FormRow>
  );
}

/** What the server offers beside an input. */
function Aid({ row, logic }: RowProps) {
  const { input, url } = row;
  if (!url) return null;
  switch (url.type) {
    case 'tz':
    case 'api':
      return (
        <Button look="link" onTap={() => logic.follow(url)}>
          {hkString(url.name)}
        </Button>
      );
    case 'capther':
      return <ImgCaptcha of={logic.picture} />;
    case 'yzm':
      return input === 'yzm' ? (
        <SmsCodeButton onTap={(by) => logic.sendCode(row, by)} />
      ) : (
        <CountDownButton onTap={() => logic.sendCode(row)} />
      );
    default:
      return null;
  }
}
