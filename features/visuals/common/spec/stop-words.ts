// Words that every text has, so that sharing them says nothing. Without accents.

import { wordSet } from '#base/common/prose/word-lists.ts';

export const STOP_WORDS = wordSet(`
  les des une aux que qui quoi dont par pour sur sous dans avec sans chez vers entre selon comme mais donc
  car est sont etait etaient etre sera seront serait ont avait avoir fait faire cette cet ces son ses leur
  leurs nous vous ils elles elle lui eux mon ton notre votre nos vos mes tes aussi plus moins tres tout tous
  toute toutes autre autres meme memes encore ainsi alors puis apres avant depuis pendant lors parce quand
  comment ici peut peuvent doit doivent etc ceci cela celui celle ceux chaque chacun quel quelle quels
  quelles lequel laquelle durant contre devant derriere hors parmi malgre voici voila soit ete etant donne via

  and the for are was were been being have has had having with that this these those from into onto over
  under about than then them they their there here which what when where who whom whose why how not but you
  your yours its our ours out can could will would should may might must also such some any each more most
  other only very just per off his her him she does did done doing get got make made while during before
  after between through because since until against without within upon toward towards among across along
  again further once both few many much own same too nor yet

  los las una del por para con sin sobre hasta desde como pero quien quienes cual cuales cuando donde esta esto
  estos estas ese esa eso esos esas aquel aquella aquello son ser era eran fue fueron han haber hay muy mas
  tambien todo todos toda todas otro otra otros otras cada solo sus mis tus nuestro nuestra vuestro vuestra
  suyo suya unos unas nos ellos ellas ello usted ustedes durante antes despues bajo tras contra segun
  mediante ante sino aunque porque pues asi aqui alli ahi cuyo cuya`);
