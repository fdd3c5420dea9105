import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { Image } from '../basic/image';
import { dialogBgTopService, iconClose } from '../pictures';
import { useLongPress } from '../text/long_press';
import css from './contact.module.css';

interface ContactHeaderProps {
  readonly title: string;
  readonly onClose: () => void;
}

/** Stands above the ways to the customer service. */
export const ContactHeader = ({ title, onClose }: ContactHeaderProps) => (
  <header class={css.head}>
    <Icon of={dialogBgTopService} size={[311, 50]} />
    <h2>{title}</h2>
    <Button variant="bare" label={t('关闭')} onTap={onClose}>
      <Icon of={iconClose} size={24} color="var(--subtitle)" />
    </Button>
  </header>
);

interface ContactCodeProps {
  readonly src: string;
  readonly size?: number;
  readonly framed?: boolean;
  /** A finger rests on the code. */
  readonly onLongPress: () => unknown;
  /** Says whose code it is. */
  readonly children: ComponentChildren;
}

/** A QR code to be scanned, or kept for that. */
export function ContactCode({ src, size = 112, framed, onLongPress, children }: ContactCodeProps) {
  const { fingers } = useLongPress(onLongPress);
  return (
    <figure class={`${css.code} ${framed ? css.framed : ''}`}>
      <div {...fingers}>
        <Image src={src} size={size} label={t('二维码')} />
      </div>
      <figcaption>{children}</figcaption>
    </figure>
  );
}
