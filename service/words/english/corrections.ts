import { addTo } from '@/lib/groups';

const listOf = (text: string) => text.split(',').map((line) => line.trim().split(' '));

/**
 * Usual words of picture books for which the English dictionary puts something else first: the queen
 * of a beehive, or a turtle that is a sweater. Each with its meaning for children, by its number in
 * the dictionary's index, and its Chinese word. What a word can also mean in such a book follows it.
 */
const PICTURED = `
  cake 1:13:00 蛋糕, chocolate 1:13:00 巧克力, cherry 1:13:00 樱桃, peach 1:13:00 桃子,
  banana 1:13:00 香蕉, popcorn 1:13:00 爆米花, corn 1:13:00 玉米, cereal 1:13:00 麦片,
  mole 1:05:00 鼹鼠, beaver 1:05:00 河狸, otter 1:05:00 水獭, raccoon 1:05:00 浣熊,
  pony 1:05:01 小马, cock 1:05:01 公鸡, chicken 1:05:01 鸡, duckling 1:05:00 小鸭子,
  peacock 1:05:01 孔雀, turtle 1:05:00 乌龟, alligator 1:05:00 短吻鳄, dragon 1:18:02 龙,
  seal 1:05:00 海豹, octopus 1:05:00 章鱼, lobster 1:05:00 龙虾, slug 1:05:00 蛞蝓,
  leopard 1:05:00 豹子, web 1:06:00 蜘蛛网, eel 1:05:00 鳗鱼, hive 1:06:00 蜂巢,
  scale 1:05:00 鳞片, heel 1:08:00 脚跟, beak 1:05:00 鸟嘴, horn 1:05:01 角, fur 1:05:00 毛,
  mum 1:18:00 妈妈, mummy 1:18:00 妈妈, twin 1:18:00 双胞胎, sailor 1:18:00 水手,
  pirate 1:18:00 海盗, fireman 1:18:00 消防员, hunter 1:18:00 猎人, shepherd 1:18:00 牧羊人,
  queen 1:18:00 女王, knight 1:18:00 骑士, wizard 1:18:00 巫师, monster 1:18:02 怪物,
  ghost 1:18:00 鬼, dwarf 1:18:01 小矮人, troll 1:18:00 巨怪, phoenix 1:18:00 凤凰,
  yard 1:06:02 院子, table 1:06:01 桌子, bath 1:04:00 洗澡, plate 1:06:00 盘子, mug 1:06:00 杯子,
  match 1:06:00 火柴, needle 1:06:00 针, present 1:21:00 礼物, glue 1:27:00 胶水,
  potty 1:06:00 便盆, ribbon 1:06:00 丝带, treasure 1:21:00 宝藏, party 1:11:00 聚会,
  pant 1:06:00 裤子, belt 1:06:00 腰带, crown 1:06:01 王冠, ring 1:06:00 戒指, glove 1:06:00 手套,
  swing 1:06:00 秋千, slide 1:06:03 滑梯, sandbox 1:06:00 沙坑, puzzle 1:06:00 拼图,
  story 1:10:00 故事, van 1:06:00 面包车, bike 1:06:00 自行车, scooter 1:06:00 滑板车,
  circus 1:14:00 马戏团, cabin 1:06:02 小木屋, hut 1:06:00 小屋, puddle 1:17:00 水坑,
  shell 1:05:01 贝壳, desert 1:15:00 沙漠, jungle 1:14:01 丛林, plant 1:03:00 植物,
  rose 1:20:00 玫瑰, building 1:06:00 大楼, stable 1:06:00 马厩, home 1:15:04 家,
  harvest 1:04:01 收获, den 1:15:00 兽穴, today 1:28:01 今天, christmas 1:28:00 圣诞节,
  easter 1:28:00 复活节, show 2:39:02 给……看, blow 2:29:00 吹, rinse 2:35:00 冲洗,
  point 2:32:00 指, surprise 1:11:00 惊喜, hatch 2:29:01 孵化, gallop 2:38:01 飞奔,
  grin 2:29:00 咧嘴笑, hop 2:38:00 蹦, skip 2:38:00 蹦跳, lie 2:35:00 躺, wake 2:29:01 醒来,
  nap 1:04:00 小睡, lick 2:35:00 舔, nibble 2:35:00 小口咬, wash 2:35:00 洗, cry 2:29:00 哭,
  hold 2:35:00 拿着, catch 2:35:00 抓住, tickle 2:39:00 挠痒痒, clap 2:29:00 拍手,
  close 2:35:00 关, draw 2:36:00 画, grow 2:30:04 长大, take 2:35:00 拿, share 2:40:02 分享,
  stretch 2:29:02 伸懒腰, tiptoe 2:38:00 踮着脚走, bark 1:11:00 狗叫声, quack 1:11:00 鸭子叫,
  croak 2:32:01 呱呱叫, flap 2:38:03 扑打, right 3:00:02 对的, tidy 3:00:00 整齐的,
  young 3:00:00 年轻的, shy 3:00:00 害羞的, clever 5:00:00:intelligent 聪明的, kind 3:00:00 善良的,
  mean 5:00:00:nasty 刻薄的, pretty 5:00:00:beautiful 漂亮的, cozy 5:00:00:comfortable 舒适的,
  lazy 5:00:00:idle 懒的, wild 3:00:01 野生的, tame 3:00:01 驯服的, curious 3:00:00 好奇的,
  patient 3:00:00 耐心的, bored 5:00:00:uninterested 无聊的, sour 3:00:00 酸的,
  sparkly 5:00:00:bright 闪亮的, trunk 1:05:01 象鼻, jumper 1:06:04 毛衣,
  cosy 5:00:00:comfortable 舒适的, cape 1:06:00 披风, jigsaw 1:06:01 拼图, riddle 1:10:00 谜语,
  emperor 1:18:00 皇帝, bank 1:17:01 岸, bat 1:05:00 蝙蝠, bat 1:06:00 球棒, chest 1:08:00 胸,
  chest 1:06:00 箱子, letter 1:10:00 信, letter 1:10:01 字母, palm 1:08:00 手掌,
  palm 1:20:00 棕榈树, roll 2:38:00 滚, roll 1:13:00 小面包, bow 1:06:03 蝴蝶结, bow 1:06:01 弓,
  lead 2:38:01 带领, lead 1:06:03 牵绳, hedgehog 1:05:00 刺猬, pyjama 1:06:00 睡衣, biscuit 1:13:02 饼干,
  lorry 1:06:00 卡车, bill 1:05:00 鸟嘴, bill 1:10:01 账单, spade 1:06:00 铲子, teddy 1:06:01 玩具熊,
  favourite 5:00:00:loved 最喜欢的, grey 5:00:00:achromatic 灰色的, yucky 5:00:00:offensive 恶心的`;

export const picturedMeanings = new Map<string, { sense: string; zh: string }[]>();
for (const [word = '', sense = '', zh = ''] of listOf(PICTURED))
  addTo(picturedMeanings, word, { sense, zh });

/** Words for which the English–Chinese dictionary begins with one that no child would say. */
const SAID_TO_CHILDREN = {
  n: `
    orange 橙子, rice 米饭, juice 果汁, butter 黄油, milk 牛奶, elephant 大象, rhino 犀牛,
    koala 考拉, robin 知更鸟, tortoise 陆龟, centipede 蜈蚣, nail 指甲, bottom 屁股, whisker 胡须,
    bum 屁股, mother 妈妈, father 爸爸, baby 宝宝, grandmother 奶奶, grandfather 爷爷, fence 篱笆,
    cupboard 柜子, spoon 勺子, jar 罐子, wand 魔杖, dress 裙子, block 积木, plane 飞机,
    digger 挖掘机, crane 起重机, stream 小溪, wave 海浪, dirt 泥土, trick 把戏, mischief 淘气,
    unicorn 独角兽, blueberry 蓝莓, firework 烟花, watch 手表, sweet 糖果, tail 尾巴,
    bumblebee 大黄蜂, police car 警车, moustache 小胡子, mustache 小胡子, hyena 鬣狗, sloth 树懒,
    moth 蛾子, kingfisher 翠鸟, record 唱片, glasses 眼镜, marble 弹珠, claw 爪子, sandpit 沙坑,
    tap 水龙头, sink 水槽, chip 薯条, zip 拉链, tram 有轨电车, button 纽扣, kettle 水壶,
    igloo 冰屋, alien 外星人, motorbike 摩托车, stripe 条纹, curtain 窗帘, tummy 肚子, thing 东西,
    marshmallow 棉花糖, leaf 叶子`,
  v: `
    make 做, live 住, float 漂, drop 掉, scratch 抓, sniff 闻, sneak 溜, growl 低吼, chirp 叽叽叫,
    hiss 嘶嘶叫, mix 混合, call 叫, paint 画, bake 烤, lose 丢, touch 摸, carry 搬, throw 扔,
    duck 躲闪, fetch 去拿, cross 穿过, land 降落, miss 想念, hurry 赶快, stroke 抚摸,
    snap 啪地折断, spot 看见, tuck 塞, water 浇水, wonder 想知道, zoom 飞驰, howl 嚎叫, bow 鞠躬,
    wave 挥手, copy 模仿, count 数, curl 蜷缩, peel 剥皮, pop 爆开, slip 滑倒, stick 粘住,
    swoop 俯冲, march 行进, notice 注意到, wrap 包, glow 发光, cling 抱紧, present 赠送, spin 旋转,
    scoop 舀, write 写, wish 希望, crumble 弄碎`,
  adj: `
    fat 胖的, sad 难过的, mad 生气的, tiny 很小的, grumpy 脾气坏的, spicy 辣的, furry 毛茸茸的,
    cross 生气的, sore 疼的, itchy 痒的, great 很棒的, fine 好的, nice 好的, cheeky 调皮的,
    spiky 尖尖的, silly 傻的, upset 难过的`,
  adv: 'far 远, back 回来',
};

/** The Chinese words by the English ones with their kind, such as `elephant n`. */
export const saidToChildren = new Map(
  Object.entries(SAID_TO_CHILDREN).flatMap(([kind, words]) =>
    listOf(words).map((line): [string, string] => [
      `${line.slice(0, -1).join(' ')} ${kind}`,
      line.at(-1)!,
    ]),
  ),
);
