/*
 * Holds the long texts that the content routes send: one about text and a table of articles, each
 * written out in Chinese and in English. Nothing is computed here. The routes pick a text by
 * language, and an article by its id first. Bodies are template strings with light markup: a blank
 * line between paragraphs, `##` for a heading, `>` for a quote, `-` for a list item and `**` for
 * bold.
 */
import { type Article } from '@/api/wire/content';

type Lang = 'zh' | 'en';

/**
 * Sent with the subtitle in the answer to `/auth/config`, not with the text itself. The `date`
 * fields in ABOUT name the same month by hand in each language, so change all three together.
 */
export const ABOUT_PUBLISHED = '2026-11-05';

/**
 * The subtitle goes out with the announcement, and the about route strips it before it sends the
 * rest. `Record<Lang, …>` makes the compiler refuse a text that lacks one of the two languages.
 */
export const ABOUT: Record<Lang, Article & { subtitle: string }> = {
  zh: {
    subtitle: '为什么要做一个管童书的 App',
    hero: '/covers/scene-adun-awake.webp',
    title: '书都在，只是想不起来',
    signature: '蓝鹊小屋',
    date: '2026 年 11 月',
    body: `晚上八点半，孩子抱着枕头说：「今天读什么？」

书柜里有三百本书。你抽出来的，还是昨天那本。

## 书不是越多越好

哪天晚上数一数：家里的童书，有多少本一年没有被翻开过？不是不好看，是放在第二排，是买来的时候孩子还小，是忘了。

> 最好的下一本书，多半已经在家里了。

所以这个 App 做的第一件事，是**让家里的书重新被看见**：它们在哪儿，现在适合谁，上次是什么时候读的。

## 记录是给明天用的

读完点两下，不是为了打卡好看。它让你在一个月后知道：原来他连着四次挑了有挖掘机的书；原来奶奶读得最多；原来那本你以为他不喜欢的，他要求再读一遍。

## 我们不做的事

不排名，不催，不拿孩子的阅读去比。徽章一点就关，提醒可以不开。

一天没读，也没有关系。明天书还在。`,
  },
  en: {
    subtitle: 'Why we made an app for children’s books',
    hero: '/covers/scene-adun-awake.webp',
    title: 'The books are there. We just forget them',
    signature: 'Wrenfold',
    date: 'November 2026',
    body: `Half past eight in the evening. A child with a pillow under one arm asks: “What are we reading today?”

There are three hundred books on the shelf. You pull out yesterday’s.

## More books are not the answer

Count them one evening: how many of the children’s books at home haven’t been opened for a year? They aren’t bad. They stand in the second row, or came too early, or were forgotten.

> The best next book is probably at home already.

So the first thing this app does is **to bring your own books back into sight**: where they are, whom they suit now, and when they were last read.

## A log is for tomorrow

Two taps after reading are not there to look diligent. They let you see, a month later, that he chose diggers four times in a row; that Grandma reads the most; that he asked again for the book you thought he disliked.

## What we leave out

No rankings, no nagging, no comparing your child with others. Badges close with a tap, and reminders can stay off.

A day without reading is fine. The books will be there tomorrow.`,
  },
};

/**
 * The key is the id in the article's path, so a changed key makes the old path answer
 * `article_not_found`. The `string` key type accepts any id at compile time, which is why the
 * route checks that the key exists before it reads the languages.
 */
export const ARTICLES: Record<string, Record<Lang, Article>> = {
  '6f1b0c52-8a34-4e0e-9c37-2f5f7a4d9b10': {
    zh: {
      hero: '/covers/scene-night-market.webp',
      kicker: '陪读小事',
      title: '他又要读同一本，第二十遍了',
      signature: '周瑾',
      date: '2026 年 12 月',
      body: `先说结论：**让他读。**

## 第二十遍在干什么

第一遍听故事，第三遍看画，第八遍抢你的台词。到第二十遍，他在确认一件事：世界上有个地方，一切都会按他知道的样子发生。

对一个每天都在面对新东西的人来说，这很要紧。

## 你可以换一种读法

- 漏掉一个词，等他来补
- 换成小声，一直小到最后一页
- 问他：「如果今天下雨，它会怎么办？」

> 重复不是停在原地，是站稳了再往前。

## 实在读不动了

把新书放在旧书旁边，什么也不说。明天再看一眼，它多半已经被翻开了。`,
    },
    en: {
      hero: '/covers/scene-night-market.webp',
      kicker: 'Reading together',
      title: 'The same book again, for the twentieth time',
      signature: 'Zhou Jin',
      date: 'December 2026',
      body: `The short answer: **let them.**

## What the twentieth time is for

The first time is for the story, the third for the pictures, the eighth for taking over your lines. By the twentieth, your child is making sure of one thing: that there is a place where everything happens just as they know it will.

For somebody who meets new things all day, that matters.

## You can read it another way

- Leave out a word and wait
- Read more and more quietly, down to a whisper on the last page
- Ask: “What would happen if it rained today?”

> Repeating isn’t standing still. It is finding your feet before the next step.

## When you really can’t any more

Put a new book beside the old one and say nothing. Look again tomorrow. It has probably been opened.`,
    },
  },
};
