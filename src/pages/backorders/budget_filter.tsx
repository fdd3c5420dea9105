/*
 * Draws a popup for the budget range, the budget state and the sort order of the order list. The
 * choices are kept in a local draft that starts from the list's current query. The confirm button
 * applies the whole draft at once through `refine`, while the reset button clears the draft and
 * leaves the list alone.
 */
import { useState } from 'preact/hooks';
import type { Backorder, BackorderQuery } from '#/api/backorders/orders';
import { t } from '#/base/i18n';
import type { PagedList } from '#/state';
import { Button, Chip, Chips, Column, Field, Footer, Row, Text } from '#/ui';

/** The choices for `budgetStatus`: all orders, those with a budget, or those without one. */
const STATES = { 0: '不限', 1: '已设置', 2: '未设置' };
const ORDERS = { desc: '抢注价格从高到低', asc: '抢注价格从低到高' };

interface PopupProps {
  readonly of: PagedList<Backorder, BackorderQuery>;
  readonly close: () => void;
}

/** Filters the orders by their budgets, and sorts them by price. */
export function BudgetFilter({ of: orders, close }: PopupProps) {
  // The default is the string '0' because the chips compare it with keys from `Object.entries`,
  // which are strings.
  const { minBudget = '', maxBudget = '', budgetStatus = '0', order = '' } = orders.query;
  const [wanted, want] = useState({ minBudget, maxBudget, budgetStatus, order });
  const budget = (by: 'minBudget' | 'maxBudget', label: string) => (
    <Field
      kind="yuan"
      maxLength={8}
      align="center"
      value={wanted[by]}
      onInput={(text) => want({ ...wanted, [by]: text })}
      placeholder={t('输入预算价格')}
      ariaLabel={label}
    />
  );
  // Tapping a selected chip keeps it selected, so a sort order can be dropped only with the reset
  // button.
  const choices = (by: 'budgetStatus' | 'order', labels: Readonly<Record<string, string>>) => (
    <Chips>
      {Object.entries(labels).map(([value, label]) => (
        <Chip key={value} selected={wanted[by] === value} onTap={() => want({ ...wanted, [by]: value })}>
          {t(label)}
        </Chip>
      ))}
    </Chips>
  );
  const apply = () => {
    close();
    // `field` is sent along with a sort order: 'desc' gives 'qian', and an empty order gives an
    // empty field, so that no column is named without a direction.
    return orders.refine({ ...wanted, field: wanted.order && 'qian' });
  };
  return (
    <>
      <Column gap={10} padding={16}>
        <Text bold>{t('最高预算')}</Text>
        <Row gap={8}>
          {budget('minBudget', t('最低'))}-{budget('maxBudget', t('最高'))}
        </Row>
        <Text bold>{t('是否设置')}</Text>
        {choices('budgetStatus', STATES)}
        <Text bold>{t('价格排序')}</Text>
        {choices('order', ORDERS)}
      </Column>
      <Footer>
        <Button
          variant="plain"
          wide
          onTap={() => want({ minBudget: '', maxBudget: '', budgetStatus: '0', order: '' })}
        >
          {t('重置')}
        </Button>
        <Button wide onTap={apply}>
          {t('确定')}
        </Button>
      </Footer>
    </>
  );
}
