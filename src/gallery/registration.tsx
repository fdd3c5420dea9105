import { useState } from 'preact/hooks';
import { t } from '#/base/texts';
import {
  CartButton,
  CartSwitch,
  Column,
  Field,
  FloatingFilter,
  FoundAction,
  FoundRow,
  Frame,
  LastRow,
  Page,
  Picture,
  PriceRow,
  PushedAside,
  RegisterGround,
  RegisterHead,
  SheetRows,
  showPanel,
} from '#/ui';
import { iconSearch } from '#/ui/pictures';
import { nothing } from './nothing';

/** Where registering begins. */
export const Prices = () => (
  <Page title={t('域名注册')} behind={<RegisterGround />}>
    <RegisterHead
      news={['lanhai.example', '8848.example']}
      head={<PriceRow head cells={[t('域名类型'), t('价格'), t('续费'), t('转入')]} />}
    >
      <Field
        tall
        value=""
        onInput={nothing}
        hint={t('请输入域名')}
        after={<Picture of={iconSearch} size={22} color="var(--primary)" />}
      />
    </RegisterHead>
    {['.com', '.cn', '.net'].map((ending, at) => (
      <PriceRow key={ending} grey={at % 2 === 1} cells={[ending, '¥79', '¥85', '¥79']} />
    ))}
  </Page>
);

const NAMES = ['lanhai.example', 'haibin.example', '8848.example', 'cha.example'];

/** What a search for free names has found. */
export function Found() {
  const [inCart, put] = useState(true);
  const [chosen, choose] = useState(false);
  const actions = [
    <CartSwitch key="cart" on={inCart} label={t('加入注册清单')} onTap={() => put(!inCart)} />,
    <FoundAction key="whois" text="Whois" onTap={nothing} />,
    <FoundAction key="sale" text={t('立即购买')} look="sale" onTap={nothing} />,
    <FoundAction key="market" text={t('立即出价')} look="market" onTap={nothing} />,
  ];
  const row = (name: string, at: number) => (
    <FoundRow
      domain={name}
      chosen={at === 0 && chosen}
      refused={at > 0}
      onTick={() => choose(!chosen)}
      about={at === 0 ? t('可以注册') : undefined}
    >
      {actions[at]}
    </FoundRow>
  );
  return (
    <Page
      title={t('查询结果')}
      end={<CartButton text={t('注册清单')} count={Number(inCart)} onTap={nothing} />}
    >
      <Column pad={[10, 12]}>
        {NAMES.slice(0, 3).map((name, at) => (
          <PushedAside key={name} onRemove={nothing}>
            {row(name, at)}
          </PushedAside>
        ))}
        <LastRow>{row(NAMES[3]!, 3)}</LastRow>
      </Column>
      <FloatingFilter
        onTap={() =>
          showPanel((close) => (
            <Frame title={t('域名筛选')} onClose={close}>
              <SheetRows>{NAMES.map(row)}</SheetRows>
            </Frame>
          ))
        }
      />
    </Page>
  );
}
