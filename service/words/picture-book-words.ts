/**
 * Usual words of picture books for which the dictionaries put something else first: the queen of a
 * beehive, or a turtle that is a sweater. Each with its meaning for children, by its number in the
 * English dictionary's index, unless that comes first anyway, and its Chinese word.
 */
const WORDS = `
  orange 橙子, nut 坚果, honey 蜂蜜, bun 小圆面包, cake 1:13:00 蛋糕, chocolate 1:13:00 巧克力, cherry 1:13:00 樱桃,
  peach 1:13:00 桃子, banana 1:13:00 香蕉, rice 米饭, noodle 面条, sandwich 三明治, cookie 饼干,
  carrot 胡萝卜, juice 果汁, jelly 果冻, snack 点心, popcorn 1:13:00 爆米花, cereal 1:13:00 麦片,
  hare 野兔, mole 1:05:00 鼹鼠, beaver 1:05:00 河狸, otter 1:05:00 水獭, raccoon 1:05:00 浣熊, badger 獾,
  elephant 大象, rhino 犀牛, koala 考拉, cow 奶牛, bull 公牛, calf 小牛, pony 1:05:01 小马, foal 小马驹, piglet 小猪,
  cock 1:05:01 公鸡, rooster 公鸡, chicken 1:05:01 鸡, duck 鸭子, duckling 1:05:00 小鸭子, owl 猫头鹰,
  pigeon 鸽子, peacock 1:05:01 孔雀, frog 青蛙, turtle 1:05:00 乌龟, tortoise 陆龟, alligator 1:05:00 短吻鳄,
  dragon 1:18:02 龙, shark 鲨鱼, seal 1:05:00 海豹, octopus 1:05:00 章鱼, lobster 1:05:00 龙虾,
  slug 1:05:00 蛞蝓, firefly 萤火虫, fly 苍蝇, cricket 蟋蟀, grasshopper 蚱蜢, leopard 1:05:00 豹子, cub 幼崽, pet 宠物,
  web 1:06:00 蜘蛛网,
  bunny 小兔子, puppy 小狗, kitten 小猫, toad 蟾蜍, caterpillar 毛毛虫, flea 跳蚤, centipede 蜈蚣, moose 驼鹿, boar 野猪,
  buffalo 水牛, chimpanzee 黑猩猩, ewe 母羊, clam 蛤蜊, oyster 牡蛎, eel 1:05:00 鳗鱼, paw 爪子,
  hair 头发, cheek 脸颊, nail 指甲, chest 胸口, tummy 肚子, bottom 屁股, toe 脚趾, heel 1:08:00 脚跟, feather 羽毛,
  whisker 胡须, beak 1:05:00 鸟嘴, horn 1:05:01 角, fur 1:05:00 毛, teeth 牙齿, lap 大腿, bum 屁股,
  mom 妈妈, mummy 1:18:00 妈妈, daddy 爸爸, mother 妈妈, papa 爸爸, son 儿子, wife 妻子, woman 女人, granny 奶奶, brother 兄弟, twin 1:18:00 双胞胎, grandpa 爷爷, grandmother 奶奶,
  grandfather 爷爷, aunt 阿姨, uncle 叔叔, baker 面包师, driver 司机, sailor 1:18:00 水手, pirate 1:18:00 海盗,
  soldier 士兵, policeman 警察, fireman 1:18:00 消防员, postman 邮递员, hunter 1:18:00 猎人,
  shepherd 1:18:00 牧羊人, king 国王, queen 1:18:00 女王, knight 1:18:00 骑士, witch 女巫, wizard 1:18:00 巫师,
  monster 1:18:02 怪物, ghost 1:18:00 鬼, elf 小精灵, dwarf 1:18:01 小矮人, troll 1:18:00 巨怪, mermaid 美人鱼,
  phoenix 1:18:00 凤凰,
  house 房子, bedroom 卧室, window 窗户, floor 地板, stairs 楼梯, cellar 地窖, yard 1:06:02 院子, fence 篱笆,
  table 1:06:01 桌子, drawer 抽屉, cupboard 柜子, stove 炉子, oven 烤箱, fridge 冰箱, bath 1:04:00 洗澡, tub 浴缸,
  plate 1:06:00 盘子, mug 1:06:00 杯子, spoon 勺子, jar 罐子, box 盒子, match 1:06:00 火柴, rope 绳子,
  needle 1:06:00 针, button 纽扣, present 1:21:00 礼物, ladder 梯子, mop 拖把, glue 1:27:00 胶水,
  potty 1:06:00 便盆, bell 铃铛, wand 魔杖, treasure 1:21:00 宝藏, square 正方形, bow 蝴蝶结, party 1:11:00 聚会,
  dress 裙子, pant 1:06:00 裤子, sock 袜子, boot 靴子, slipper 拖鞋, pajamas 睡衣, belt 1:06:00 腰带, crown 1:06:01 王冠,
  ring 1:06:00 戒指, glove 1:06:00 手套,
  block 积木, swing 1:06:00 秋千, slide 1:06:03 滑梯, seesaw 跷跷板, sandbox 1:06:00 沙坑, puzzle 1:06:00 拼图,
  violin 小提琴, flute 长笛, whistle 哨子, pen 钢笔, letter 信, story 1:10:00 故事,
  van 1:06:00 面包车, bus 公共汽车, plane 飞机, bike 1:06:00 自行车, scooter 1:06:00 滑板车, wagon 马车, digger 挖掘机,
  crane 起重机, anchor 锚, tunnel 隧道, circus 1:14:00 马戏团, cabin 1:06:02 小木屋, hut 1:06:00 小屋,
  moon 月亮, star 星星, sky 天空, storm 暴风雨, puddle 1:17:00 水坑, river 河, pond 池塘, stream 小溪, wave 海浪,
  shell 1:05:01 贝壳, cave 山洞, desert 1:15:00 沙漠, jungle 1:14:01 丛林, trunk 树干, branch 树枝,
  plant 1:03:00 植物, rose 1:20:00 玫瑰, field 田野, farm 农场, barn 谷仓, building 1:06:00 大楼, village 村庄, town 小镇, hole 洞, den 1:15:00 兽穴, rock 石头, dirt 泥土,
  morning 早上, today 1:28:01 今天, tomorrow 明天, yesterday 昨天, bedtime 睡觉时间, christmas 1:28:00 圣诞节,
  easter 1:28:00 复活节, halloween 万圣节,
  monday 星期一, tuesday 星期二, wednesday 星期三, thursday 星期四, friday 星期五, saturday 星期六, sunday 星期天,
  january 一月, february 二月, april 四月, may 五月, june 六月, july 七月, august 八月, september 九月, october 十月,
  november 十一月, december 十二月,
  be 是, do 做, make 做, leave 离开, wear 穿, win 赢, feed 喂, ride 骑, teach 教, answer 回答, roll 滚, float 漂,
  blow 2:29:00 吹, drop 掉, bump 撞, shake 摇, squeeze 挤, pinch 捏, scratch 抓, rinse 2:35:00 冲洗, sniff 闻, wink 眨眼,
  point 2:32:00 指, creep 爬, sneak 溜, cuddle 搂抱, squeak 吱吱叫, growl 低吼, chirp 叽叽叫, hiss 嘶嘶叫, cluck 咯咯叫,
  moo 哞哞叫, meow 猫叫声, purr 呼噜声, surprise 1:11:00 惊喜, trick 把戏, hello 你好, please 4:02:00 请, yes 是的,
  okay 好的, nobody 没有人, above 上面, under 下面, behind 后面, through 穿过, break 打破, mix 混合,
  go 去, stop 停, start 开始, wait 等, call 叫, know 知道, think 想, paint 画, fast 快,
  walk 走, hop 2:38:00 蹦, skip 2:38:00 蹦跳, climb 爬, crawl 爬, fall 落下, stand 站, lie 2:35:00 躺,
  wake 2:29:01 醒来, nap 1:04:00 小睡, eat 吃, drink 喝, swallow 咽, lick 2:35:00 舔, nibble 2:35:00 小口咬,
  bake 烤, wash 2:35:00 洗, cry 2:29:00 哭, shout 喊, whisper 悄悄说, talk 说话, say 说, tell 告诉, dance 跳舞,
  hide 躲, seek 寻找, find 找到, lose 丢, look 看, see 看见, watch 看, hear 听见, listen 听, smell 闻, touch 摸,
  feel 感觉, hold 2:35:00 拿着, carry 搬, throw 扔, catch 2:35:00 抓住, hit 打, hug 拥抱, kiss 亲,
  tickle 2:39:00 挠痒痒, clap 2:29:00 拍手, knock 敲, close 2:35:00 关, draw 2:36:00 画, build 建造, fix 修理,
  pick 挑, grow 2:30:04 长大, give 给, take 2:35:00 拿, share 2:40:02 分享, help 帮助, hate 讨厌, need 需要,
  wish 希望, yawn 打哈欠, stretch 2:29:02 伸懒腰, tiptoe 2:38:00 踮着脚走, bark 1:11:00 狗叫声, quack 1:11:00 鸭子叫,
  croak 2:32:01 呱呱叫, flap 2:38:03 扑打, splash 溅, pour 倒,
  small 小, little 小, narrow 窄, thick 厚, fat 胖, slow 慢, quick 快, hot 热, cold 冷, warm 暖和, clean 干净,
  dirty 脏, tidy 3:00:00 整齐, old 老, young 3:00:00 年轻, hard 难, smooth 光滑, rough 粗糙, round 3:00:00 圆, loud 大声,
  quiet 安静, noisy 吵闹, happy 开心, sad 难过, angry 生气, mad 生气, scared 害怕, afraid 害怕, surprised 惊讶,
  brave 勇敢, shy 3:00:00 害羞, proud 骄傲, sick 生病, silly 傻, stupid 笨, clever 5:00:00:intelligent 聪明,
  kind 3:00:00 善良, mean 5:00:00:nasty 刻薄, naughty 淘气, bad 坏, pretty 5:00:00:beautiful 漂亮,
  cozy 5:00:00:comfortable 舒适, gentle 温柔, lazy 5:00:00:idle 懒, wild 3:00:01 野生, tame 3:00:01 驯服,
  curious 3:00:00 好奇, patient 3:00:00 耐心, miserable 难过, enormous 巨大, tiny 很小, bright 明亮, dark 黑暗,
  full 满, green 绿色, weak 弱, wide 宽, strange 奇怪, same 一样, polite 有礼貌, rude 没礼貌, clumsy 笨拙, jealous 嫉妒,
  worried 担心, bored 5:00:00:uninterested 无聊, grumpy 脾气坏, awake 醒着, spicy 辣, sour 3:00:00 酸, yummy 好吃,
  yucky 恶心, sticky 黏, furry 毛茸茸, bumpy 颠簸, rusty 生锈, shiny 闪亮, sparkly 5:00:00:bright 闪亮`;

/**
 * What the list says about one word. sense is '' and not missing when the entry gives no number,
 * which means that the dictionary's first meaning is already the right one. Otherwise it is the
 * number exactly as written, such as "1:13:00" for cake. Some numbers end in a word, such as
 * "5:00:00:intelligent" for clever, and that word belongs to the sense, too.
 */
type Chosen = { sense: string; zh: string };

/**
 * Built once, when the module is loaded. The keys are spelled as in the list, in lower case even
 * for "monday" and "christmas", so a word must be in lower case to be found. If a word is listed
 * twice, the later entry replaces the earlier one. Commas only separate entries, so none may stand
 * inside an entry or after the last one: that would add the word '' with undefined as its zh,
 * although the type promises a string.
 */
export const pictureBookWords = new Map(
  WORDS.split(',').map((line): [string, Chosen] => {
    // Without trim(), the blank or line break after each comma would stay in front of the entry,
    // and the key would be wrong: " nut 坚果" would give '' as its word. The parts are separated by
    // exactly one blank. With two blanks before the number, rest would begin with '', and the
    // number would be lost without an error. split() returns at least one part here, so the
    // default for word only satisfies the type checker.
    const [word = '', ...rest] = line.trim().split(' ');
    // The number of parts decides what they are. "orange 橙子" leaves one part after the word, so
    // sense is '' and zh is "橙子". "cake 1:13:00 蛋糕" leaves two, so sense is "1:13:00" and zh is
    // "蛋糕". Nothing checks that the middle part is a number, so neither the English nor the
    // Chinese word may contain a blank: "polar bear 北极熊" would become the word "polar" with the
    // sense "bear".
    return [word, { sense: rest.length > 1 ? rest[0]! : '', zh: rest.at(-1)! }];
  }),
);
