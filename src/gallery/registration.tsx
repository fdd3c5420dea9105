/*
 * Shows the price page and the search results of domain registration. Prices is built from
 * constants, and its odd positions are grey, so of the three endings only '.cn' is. Found keeps
 * two flags, one for the cart and one for the selection, and builds its rows through one local
 * function. That function serves the page and the filter panel, so both draw a name in the same
 * way.
 */
import { useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import {
  CartButton,
  CartSwitch,
  Column,
  DialogFrame,
  Field,
  FloatingFilter,
  FoundAction,
  FoundRow,
  Icon,
  LastRow,
  Page,
  PriceRow,
  RegisterBackground,
  RegisterHeader,
  SheetRows,
  showPanel,
  SwipeToRemove,
} from '#/ui';
import { iconSearch } from '#/ui/pictures';
import { nothing } from './nothing';

/** The start page of domain registration. */
export const Prices = () => (
  <Page title={t('域名注册')} background={<RegisterBackground />}>
    <RegisterHeader
      news={['lanhai.example', '8848.example']}
      head={<PriceRow head cells={[t('域名类型'), t('价格'), t('续费'), t('转入')]} />}
    >
      <Field
        tall
        kind="domains"
        value=""
        onInput={nothing}
        placeholder={t('请输入域名')}
        after={<Icon of={iconSearch} size={22} color="var(--primary)" />}
      />
    </RegisterHeader>
    {['.com', '.cn', '.net'].map((ending, at) => (
      <PriceRow key={ending} grey={at % 2 === 1} cells={[ending, '¥79', '¥85', '¥79']} />
    ))}
  </Page>
);

const NAMES = ['lanhai.example', 'haibin.example', '8848.example', 'cha.example'];

/** The results of a search for available domains. */
export function Found() {
  // Starts as true, so the cart button first shows a count of 1; `Number(inCart)` makes it 0 once
  // the switch is tapped.
  const [inCart, put] = useState(true);
  const [chosen, choose] = useState(false);
  // One action for each entry of NAMES, matched by position. A fifth name would need a fifth
  // action, or its row would have none.
  const actions = [
    <CartSwitch key="cart" on={inCart} label={t('加入注册清单')} onTap={() => put(!inCart)} />,
    <FoundAction key="whois" text="Whois" onTap={nothing} />,
    <FoundAction key="sale" text={t('立即购买')} variant="sale" onTap={nothing} />,
    <FoundAction key="market" text={t('立即出价')} variant="market" onTap={nothing} />,
  ];
  // Position decides the look: row 0 is available, has a note and can appear selected, and later
  // rows are unavailable. The parameters follow the order of `map` callbacks, so the panel can
  // pass `row` straight to `NAMES.map`.
  const row = (name: string, at: number) => (
    <FoundRow
      domain={name}
      selected={at === 0 && chosen}
      unavailable={at > 0}
      onToggle={() => choose(!chosen)}
      about={at === 0 ? t('可以注册') : undefined}
    >
      {actions[at]}
    </FoundRow>
  );
  // The first three names can be swiped away, and the fourth goes into LastRow. Its position 3 is
  // passed by hand to keep it paired with the fourth action.
  return (
    <Page
      title={t('查询结果')}
      end={<CartButton text={t('注册清单')} count={Number(inCart)} onTap={nothing} />}
    >
      <Column padding={[10, 12]}>
        {NAMES.slice(0, 3).map((name, at) => (
          <SwipeToRemove key={name} onRemove={nothing}>
            {row(name, at)}
          </SwipeToRemove>
        ))}
        <LastRow>{row(NAMES[3]!, 3)}</LastRow>
      </Column>
      <FloatingFilter
        onTap={() =>
          showPanel((close) => (
            <DialogFrame title={t('域名筛选')} onClose={close}>
              <SheetRows>{NAMES.map(row)}</SheetRows>
            </DialogFrame>
          ))
        }
      />
    </Page>
  );
}
