import { uploadTicketFile } from '#/api/help';
import { t } from '#/base/i18n';
import type { PageScope } from '#/navigation';
import { Attachments, fileExtension } from '#/views/attachments';

const ENDINGS = ['jpg', 'jpeg', 'bmp', 'png', 'gif', 'pdf'];
const MOST_BYTES = 8_388_608;

/** The files that the user attaches to a ticket of this type. */
export const ticketFiles = (
  page: PageScope,
  typeName: string,
  kind: 'image' | 'file' = 'image',
): Attachments =>
  new Attachments(page, {
    from: kind === 'file' ? 'file' : 'picture',
    max: 5,
    upload: (file) => uploadTicketFile(file, typeName, kind === 'file'),
    failure: kind === 'file' ? t('文件上传失败') : t('附件上传失败'),
    ...(kind === 'file' && {
      extensions: ENDINGS,
      validate: ({ name, bytes }) => {
        if (!ENDINGS.includes(fileExtension(name))) return t('支持的格式有: jpg/bmp/png/gif/pdf');
        return bytes.length > MOST_BYTES && t('每个文件大小不得超过8M');
      },
    }),
  });
