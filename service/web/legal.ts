/*
 * Serves the terms of service and the privacy policy as complete HTML pages, in Chinese or
 * English. The route picks a page by the name in the path and a language by the query, and
 * `render` wraps the texts in a document with its own styles. Last, a placeholder in the privacy
 * text gives way to a passage about the language model, or to nothing if the service has none.
 */
import { DARK, LIGHT } from '@/constants/palette';
import { consentEn, consentZh } from '@/strings/consent';

import { type Callers } from '../core/callers';
import { missing } from '../core/refusal';
import { type Service } from '../core/service';

/**
 * The id becomes the anchor of the heading, so a link such as `privacy.html?lang=en#children`
 * leads straight to that part. All three texts go into the page as they are, so a `<` or `&` in
 * them would be read as HTML.
 */
type Page = { title: string; parts: [id: string, heading: string, text: string][] };

/**
 * The outer keys are the names that the path may ask for, so a new entry is served without any
 * change to the route. The privacy texts have to keep pace with the data: a test compares the part
 * `children` with the columns of the children's table, in both languages. `{model}` has to stand
 * before the sentence that nothing else is sent, since that sentence is only true after whatever
 * the model receives has been told.
 */
const PAGES: Record<string, Record<'zh' | 'en', Page>> = {
  terms: {
    zh: {
      title: '用户协议',
      parts: [
        ['use', '使用', '这个服务运行在一个家庭自己的机器上，供家人一起管理书架和记录阅读。'],
        ['content', '内容', '你写下的记录属于你的家庭。自带书目里的书、作者和出版社都是虚构的。'],
        [
          'end',
          '结束',
          '你可以随时注销账号；如果你是超级管理员，家里还有别人，要先转让。其他成员仍能看到共同的书架。',
        ],
      ],
    },
    en: {
      title: 'Terms of Service',
      parts: [
        [
          'use',
          'Use',
          'This service runs on a family’s own machine, for families to keep their shelf and reading log.',
        ],
        [
          'content',
          'Content',
          'What you write belongs to your family. The books, authors and publishers in the catalogue that it brings along are invented.',
        ],
        [
          'end',
          'Ending',
          'You can delete your account at any time; the owner of a family with other members has to hand it over first. The rest of the family keeps the shared shelf.',
        ],
      ],
    },
  },
  privacy: {
    zh: {
      title: '隐私政策',
      parts: [
        ['data', '我们保存什么', `${consentZh.kept}。`],
        [
          'children',
          '儿童个人信息保护规则',
          '孩子的昵称不用写真名，生日、性别和头像都可以不填。这些只有家人能看到，除非你分享带有它们的图片或阅读记录单。孩子写给自己的笔记只显示在孩子自己的设备上，也只有孩子能删，除非孩子自己选择分享；不过它们和其他内容一样存在数据文件里，管理这个服务的人能读到。其他内容监护人可以随时修改或删除。删掉的照片一周内清除；删掉的文字不再显示，但仍留在数据文件里。删除孩子的档案后，阅读记录会保留，再添加同名的孩子时就会回来。家里最后一个账号注销三十天后，这个家的数据会清除，只留下手机号、邮箱、登录记录，以及保护其他家庭的内容，例如对不当生词的举报。备份里的数据可能留得更久。',
        ],
        [
          'sharing',
          '共享',
          '除非管理这个服务的人关掉了查询，这里没有的书号和「更多图书」里搜索的文字会发给 Open Library，以便找到书名和封面。如果设置了邮件服务器，验证码和导出的书单会经它发出。{model}此外不向任何外部服务发送数据。',
        ],
      ],
    },
    en: {
      title: 'Privacy Policy',
      parts: [
        ['data', 'What is kept', `${consentEn.kept}.`],
        [
          'children',
          'Rules for Protecting Children’s Personal Information',
          'A child’s nickname needn’t be its real name; birthday, gender and avatar are optional. Only the family sees them, unless you share a picture or a reading log that shows them. Notes that a child writes for itself are shown on its own devices alone, and only the child can delete them, unless it shares them. But like everything else, they stand in the data file, where whoever runs this service can read them. Guardians can change or delete everything else at any time. Deleted photos are erased within a week; deleted texts leave the app, but not the data file. The readings of a deleted profile are kept, and come back when a child of the same name is added. Thirty days after the last account of a family was closed, its data is erased. Only phone numbers, e-mail addresses and sign-in records stay, and what protects other families, such as reports of unsuitable words. Backups may hold erased data for longer.',
        ],
        [
          'sharing',
          'Sharing',
          'Unless whoever runs this service has switched that off, Open Library hears the ISBNs that nobody here knows and what is searched for under “More books”, to find names and covers. Where they have named a mail server, codes and exported shelves go out through it. {model}Nothing else is sent to any outside service.',
        ],
      ],
    },
  },
};

/** Takes the place of `{model}` in the privacy page if the service has a language model. */
const MODEL = {
  zh: '这个服务还用到一个语言模型：家里有的、想读的和查过的书，会把书名、作者、出版社、年份、语言和页数发给它；请它认的封面、内页和套装盒照片，以及标了生词的那一页上的句子，也会发给它；词典解释不了的词，会连同所在的句子请它解释；请 AI 找书时，它会收到输入的文字和页面上已有的书名，它读出或说出的书名会再到 Open Library 核对。',
  en: 'A language model is told title, author, publisher, year, language and pages of the books that are at home, wished for or asked about. It also gets the photos of covers, pages and boxes that it is to read, the sentences of a photographed page on which somebody marks a word, words that the dictionaries can’t explain in the reader’s language, with their sentences, and what AI is asked to search for, with the titles that are on that page. The titles that it reads or names are looked up in Open Library. ',
};

/**
 * The browser takes the first colour in light mode and the second in dark mode. This depends on
 * `color-scheme: light dark` in the styles below; without it, the light colour would be used for
 * everybody.
 */
const both = (color: 'ground' | 'ink') => `light-dark(${LIGHT[color]}, ${DARK[color]})`;

/**
 * Each part stands on a line of its own, heading and text together. The test of the privacy page
 * relies on this: it reads from `id="children"` to the end of the line, and would miss a text that
 * was broken into several.
 */
const render = (lang: string, { title, parts }: Page) => `<!doctype html>
<html lang="${lang}"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${title}</title>
<style>:root{color-scheme:light dark}body{background:${both('ground')};color:${both('ink')};font:17px/1.7 system-ui;max-width:38em;margin:2em auto;padding:0 1.4em}h1{font-size:1.5em}h2{font-size:1.1em;margin-top:2em}</style>
<h1>${title}</h1>
${parts.map(([id, heading, text]) => `<h2 id="${id}">${heading}</h2><p>${text}</p>`).join('\n')}
</html>`;

/**
 * The model is looked up in `service` at each request, not when the route is set up, so a page
 * changes as soon as a model is set or taken away.
 */
export function legalRoutes({ open }: Callers, service: Service): void {
  // The edition has to be in the path but isn't read: whatever stands there, the same page comes
  // back.
  open.get('/legal/:edition/:page', ({ param, query, reply }) => {
    const name = param('page').replace(/\.html$/, '');
    // Only own keys count. A name such as `constructor`, which every object inherits, would
    // otherwise get past this check and fail in `render`, instead of being answered as not found.
    if (!Object.hasOwn(PAGES, name)) throw missing('not_found');
    // Chinese is the fallback, for a missing language as well as for an unknown one such as `fr`.
    const lang = query.text('lang') === 'en' ? 'en' : 'zh';
    // Only the first `{model}` is replaced, so a text may hold just one. The terms have none and
    // stay as they are. The English passage ends with a space, because the next sentence follows
    // the placeholder directly.
    const page = render(lang, PAGES[name][lang]).replace(
      '{model}',
      service.model ? MODEL[lang] : '',
    );
    return reply.type('text/html; charset=utf-8').send(page);
  });
}
