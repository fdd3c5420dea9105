import { t } from '#/base/i18n';
import { state } from '#/state';
import { Column, Field, FormRow, Rating, showConfirm } from '#/ui';

/** The user's rating of the customer service. */
class Review {
  @state accessor stars = 5;
  @state accessor words = '';
}

const Fields = ({ of: review }: { readonly of: Review }) => (
  <Column gap={10}>
    <FormRow label={t('综合评分')}>
      <Rating of={review.stars} onChoose={(stars) => (review.stars = stars)} />
    </FormRow>
    <Field
      lines={4}
      maxLength={200}
      kind="text"
      value={review.words}
      onInput={(words) => (review.words = words)}
      placeholder={t('请输入您本次服务的评语(200字符以内)')}
    />
  </Column>
);

/** Asks for a rating and a comment. Returns undefined if the user doesn't submit and confirm them. */
export async function askReview(): Promise<{ readonly stars: number; readonly words: string } | undefined> {
  const review = new Review();
  const given = await showConfirm(<Fields of={review} />, {
    title: t('服务评价'),
    ok: t('提交'),
    closeOnMaskTap: true,
  });
  if (!given || !(await showConfirm(t('您是否确定评价当前工单？')))) return undefined;
  return { stars: review.stars, words: review.words.trim() };
}
